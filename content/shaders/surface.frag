// Stone, steel, cloth and flame. STILL: draws what is kept for many frames, with and without the key light, so that moving
// shadows can be laid over it later. DISSOLVING: burns away from the top.
#include "scene.glsl"
#include "dither.glsl"
in vec3 vPlace, vNormal, vColour, vOwn;
in vec4 vSurface;
layout(location = 0) out vec4 oColour;   // a: how much it feeds the glow
#ifdef STILL
layout(location = 1) out vec4 oShaded;   // a: how bright the stone itself is, for passing lights
#endif

uniform sampler2DShadow uStillShadows;
uniform sampler2D uNoise;
uniform vec4 uFlash;
uniform float uLift, uGrain;
#ifndef STILL
uniform sampler2DShadow uMovingShadows;
#endif
#ifdef DISSOLVING
uniform vec3 uDissolve;   // height, noise, width of the burning edge
#endif

/// Bright colours are pressed together as a whole, not channel by channel: gold stays gold.
vec3 Pressed(vec3 colour) {
    float most = max(colour.r, max(colour.g, colour.b));
    if (most <= 0.70) return colour;
    float to = 0.70 + 0.30 * (1.0 - exp((0.70 - most) / 0.42));
    return mix(colour * (to / most), vec3(to), 0.30 * smoothstep(1.1, 4.0, most));
}

float KeyReaches(vec3 place, vec3 normal) {
    vec3 at = (uShadow * vec4(place + normal * 0.03, 1.0)).xyz;
    if (any(greaterThan(abs(at.xy - 0.5), vec2(0.498)))) return 1.0;
    at.z -= 0.0012;
#ifdef STILL
    const vec2 kTaps[8] = vec2[8](vec2(-0.33, -0.8), vec2(0.62, -0.55), vec2(-0.9, 0.05), vec2(0.05, 0.12),
                                  vec2(0.92, 0.25), vec2(-0.55, 0.62), vec2(0.3, 0.85), vec2(0.2, -0.3));
    float light = 0.0;
    for (int i = 0; i < 8; i++) light += texture(uStillShadows, vec3(at.xy + kTaps[i] * (2.6 / 2048.0), at.z));
    return light * 0.125;
#else
    float still = texture(uStillShadows, at);
    float moving = texture(uMovingShadows, vec3(at.xy + vec2(-0.0006, 0.0003), at.z)) +
                   texture(uMovingShadows, vec3(at.xy + vec2(0.0006, -0.0003), at.z));
    return min(still, moving * 0.5);
#endif
}

void main() {
    vec3 normal = normalize(vNormal), view = normalize(uEye.xyz - vPlace);
#ifdef DISSOLVING
    float left = uDissolve.x - vPlace.y - uDissolve.y * (texture(uNoise, vPlace.xz * 0.9 + vPlace.y * 0.7).r * 1.5 - 0.75);
    if (left < 0.0) discard;
    if (!gl_FrontFacing) normal = -normal;
#endif
    float glow = vSurface.x, gloss = vSurface.y, shade = vSurface.z;

    // Uneven stone: the noise lies flat on the side that the face looks to.
    vec3 side = abs(normal);
    vec2 spot = side.y > 0.6 ? vOwn.xz : (side.x > side.z ? vOwn.zy : vOwn.xy);
    float noise = texture(uNoise, spot * 0.31).r * 0.40 + texture(uNoise, spot * 1.53 + 0.37).r * 0.6 - 0.5;
    vec3 own = vColour * (1.0 + uGrain * vSurface.w * noise * 1.1);

    vec3 lit = own * uLift * mix(uGround.rgb, uSky.rgb, normal.y * 0.5 + 0.5) * shade * shade;
    for (int i = 0; i < 4; i++) {
        vec3 way = uLamps[i].xyz - vPlace;
        float far = length(way), near = clamp(1.0 - far / uLamps[i].w, 0.0, 1.0);
        lit += own * uLampColours[i].rgb *
               (near * near / (1.0 + 1.2 * far * far) * clamp(dot(normal, way / far) * 0.7 + 0.3, 0.0, 1.0) * shade);
    }
    float grazing = 1.0 - max(dot(normal, view), 0.0);
    lit += uRim.rgb * (grazing * grazing * grazing * shade * smoothstep(-0.3, 0.6, normal.y + 0.2) * (0.35 + 0.65 * gloss) * 0.7);

    float pool = smoothstep(uPool.w, uPool.z, length((vPlace.xz - uPool.xy) * vec2(1.0, 0.82))) * smoothstep(-2.2, -0.1, vPlace.y);
    float key = KeyReaches(vPlace, normal) * mix(0.22, 1.0, pool);
    vec3 between = normalize(uKeyDirection.xyz + view);
    float gleam = gloss * pow(max(dot(normal, between), 0.0), mix(8.0, 48.0, gloss)) * 0.9 * shade;
    vec3 keyed = uKey.rgb * key * (own * uLift * clamp(dot(normal, uKeyDirection.xyz) * 0.92 + 0.08, 0.0, 1.0) * mix(1.0, shade, 0.35) + gleam);

    vec3 glowing = vColour * (1.15 + 0.65 * max(normal.y, 0.0));
    float out_ = smoothstep(uFogReach.z, uFogReach.z + uFogReach.w, length(vPlace.xz - uFogReach.xy));
    float down = 1.0 - exp(-max(-vPlace.y - 0.25, 0.0) * uFogMore.x);
    float fog = max(max(out_, down), smoothstep(uFogMore.y, uFogMore.z, vPlace.y));
    vec3 fogColour = mix(uFogNear.rgb, uFogDeep.rgb, clamp(down * 1.2, 0.0, 1.0) * (1.0 - out_));
    float fogged = fog * (1.0 - glow * 0.6);

    vec3 colour = mix(mix(mix(lit + keyed, glowing, glow), uFlash.rgb, uFlash.a), fogColour, fogged);
#ifdef DISSOLVING
    float burn = gl_FrontFacing ? 1.0 - smoothstep(0.0, uDissolve.z, left) : 1.0;
    vec3 hot = uFlash.a == 0.0 && uFlash.r + uFlash.b > 0.0 ? uFlash.rgb : vec3(1.0, 0.34, 0.06);
    colour = mix(colour, mix(hot, hot * 0.4 + vec3(0.8, 0.75, 0.65), smoothstep(0.55, 1.0, burn)), burn);
#endif
    oColour = vec4(Pressed(colour), glow * (1.0 - fog));
#ifdef DISSOLVING
    oColour.a = max(oColour.a, burn * 0.4);
#endif
#ifdef STILL
    oColour.rgb += Dither() * 0.25;
    oShaded = vec4(Pressed(mix(mix(lit, glowing, glow), fogColour, fogged)) + Dither() * 0.25,
                   dot(own, vec3(0.3, 0.6, 0.1)) * shade * (1.0 - fog) * (1.0 - glow));
#endif
}
