// What stands still, drawn once: with the key light and without it, so that moving shadows can be laid over it later.
#include "light.glsl"
#include "dither.glsl"
in vec3 vLit, vKeyed, vMap, vPlace;
in vec4 vMore;                           // place in the noise, grain, glow
in float vStone;
layout(location = 0) out vec4 oColour;   // a: how much it feeds the glow
layout(location = 1) out vec4 oShaded;   // a: how bright the stone itself is, for passing lights

uniform sampler2DShadow uStillShadows;
uniform sampler2D uNoise;

float KeyReaches() {
    const vec2 kTaps[8] = vec2[8](vec2(-0.33, -0.8), vec2(0.62, -0.55), vec2(-0.9, 0.05), vec2(0.05, 0.12),
                                  vec2(0.92, 0.25), vec2(-0.55, 0.62), vec2(0.3, 0.85), vec2(0.2, -0.3));
    if (any(greaterThan(abs(vMap.xy - 0.5), vec2(0.498)))) return 1.0;
    float light = 0.0;
    for (int i = 0; i < 8; i++) light += texture(uStillShadows, vMap + vec3(kTaps[i] * (2.6 / 2048.0), 0.0));
    return light * 0.125;
}

void main() {
    float noise = texture(uNoise, vMore.xy * 0.28).r * 0.40 + texture(uNoise, vMore.xy * 1.39 + 0.37).r * 0.6 - 0.5;
    float uneven = 1.0 + vMore.z * noise * 1.1;
    Fog fog = FogAt(vPlace, vMore.w);
    vec3 shaded = mix(vLit * uneven, fog.Colour, fog.Cover);
    vec3 keyed = vKeyed * (uneven * (1.0 - fog.Cover) * PoolAt(vPlace) * KeyReaches());
    oColour = vec4(Pressed(shaded + keyed) + Dither() * 0.25, vMore.w * fog.Open);
    oShaded = vec4(Pressed(shaded) + Dither() * 0.25, vStone * fog.Open);
}
