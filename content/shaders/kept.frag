// What stands still, drawn once: with the key light and without it, so that moving shadows can be laid over it later.
#include "light.glsl"
#include "dither.glsl"
in vec3 vPlace, vNormal, vColour, vOwn;
in vec4 vSurface;                        // glow, gloss, shade, grain
layout(location = 0) out vec4 oColour;   // a: how much it feeds the glow
layout(location = 1) out vec4 oShaded;   // a: how bright the stone itself is, for passing lights

uniform sampler2DShadow uStillShadows;
uniform sampler2D uNoise;
uniform float uLift;

float KeyReaches(vec3 place) {
    const vec2 kTaps[8] = vec2[8](vec2(-0.33, -0.8), vec2(0.62, -0.55), vec2(-0.9, 0.05), vec2(0.05, 0.12),
                                  vec2(0.92, 0.25), vec2(-0.55, 0.62), vec2(0.3, 0.85), vec2(0.2, -0.3));
    vec3 at = (uShadow * vec4(place, 1.0)).xyz;
    if (any(greaterThan(abs(at.xy - 0.5), vec2(0.498)))) return 1.0;
    float light = 0.0;
    for (int i = 0; i < 8; i++) light += texture(uStillShadows, vec3(at.xy + kTaps[i] * (2.6 / 2048.0), at.z - 0.0012));
    return light * 0.125;
}

void main() {
    vec3 normal = normalize(vNormal);
    // Uneven stone: the noise lies flat on the side that the face looks to.
    vec3 side = abs(normal);
    vec2 spot = side.y > 0.6 ? vOwn.xz : (side.x > side.z ? vOwn.zy : vOwn.xy);
    float noise = texture(uNoise, spot * 0.31).r * 0.40 + texture(uNoise, spot * 1.53 + 0.37).r * 0.6 - 0.5;
    vec3 colour = vColour * (1.0 + vSurface.w * noise * 1.1);

    float glow = vSurface.x;
    Answer a = AnswerOf(Surface(vPlace, normal, colour, glow, vSurface.y, vSurface.z), uLift);
    vec3 shaded = mix(mix(a.Lit, a.Glowing, glow), a.Fog, a.Fogged);
    vec3 keyed = a.Keyed * ((1.0 - glow) * (1.0 - a.Fogged) * KeyReaches(vPlace + normal * 0.03));
    oColour = vec4(Pressed(shaded + keyed) + Dither() * 0.25, glow * a.Open);
    oShaded = vec4(Pressed(shaded) + Dither() * 0.25, dot(colour, vec3(0.3, 0.6, 0.1)) * vSurface.z * a.Open * (1.0 - glow));
}
