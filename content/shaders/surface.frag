// What moves. DISSOLVING: burns away from the top.
#include "light.glsl"
in vec3 vLit, vKeyed, vMap;
in vec4 vMore;
out vec4 oColour;   // a: how much it feeds the glow

uniform sampler2DShadow uStillShadows, uMovingShadows;
uniform sampler2D uNoise;
uniform vec4 uFlash;
#ifdef DISSOLVING
in vec3 vPlace;
uniform vec3 uDissolve;   // height, noise, width of the burning edge
#endif

void main() {
#ifdef DISSOLVING
    float left = uDissolve.x - vPlace.y - uDissolve.y * (texture(uNoise, vPlace.xz * 0.9 + vPlace.y * 0.7).r * 1.5 - 0.75);
    if (left < 0.0) discard;
#endif
    float key = min(texture(uStillShadows, vMap), texture(uMovingShadows, vMap));
    vec3 colour = (vLit + vKeyed * key) * (1.0 + vMore.z * (texture(uNoise, vMore.xy).r - 0.5));
    colour = mix(colour, uFlash.rgb, uFlash.a);
    float glow = vMore.w;
#ifdef DISSOLVING
    float burn = gl_FrontFacing ? 1.0 - smoothstep(0.0, uDissolve.z, left) : 1.0;
    vec3 hot = uFlash.a == 0.0 && uFlash.r + uFlash.b > 0.0 ? uFlash.rgb : vec3(1.0, 0.34, 0.06);
    colour = mix(colour, mix(hot, hot * 0.4 + vec3(0.8, 0.75, 0.65), smoothstep(0.55, 1.0, burn)), burn);
    glow = max(glow, burn * 0.4);
#endif
    oColour = vec4(Pressed(colour), glow);
}
