// Everything solid. STILL: drawn once and kept, with kept.frag. DISSOLVING: burns away.
#include "light.glsl"
layout(location = 0) in vec3 aPlace;
layout(location = 1) in vec4 aNormal;    // w: grain
layout(location = 2) in vec4 aColour;    // w: glow
layout(location = 3) in vec4 aSurface;   // joint, gloss, shade

uniform vec4 uJoints[84];   // three rows for each joint, or for each copy of a piece
uniform float uLift;

out vec3 vLit, vKeyed, vMap;
out vec4 vMore;   // place in the noise, grain, glow
#if defined(STILL) || defined(DISSOLVING)
out vec3 vPlace;
#endif
#ifdef STILL
out float vStone;   // how bright the stone itself is
#endif

void main() {
    int joint = (int(aSurface.x * 255.0 + 0.5) + gl_InstanceID) * 3;
    vec4 x = uJoints[joint], y = uJoints[joint + 1], z = uJoints[joint + 2], own = vec4(aPlace, 1.0);
    vec3 place = vec3(dot(x, own), dot(y, own), dot(z, own));
    vec3 normal = normalize(vec3(dot(x.xyz, aNormal.xyz), dot(y.xyz, aNormal.xyz), dot(z.xyz, aNormal.xyz)));
    vec3 colour = aColour.rgb * aColour.rgb * (aColour.rgb * 0.305 + 0.682) + aColour.rgb * 0.0125;   // seen colour to light
    float glow = aColour.a;
    Answer answer = AnswerOf(Surface(place, normal, colour, glow, aSurface.y, aSurface.z), uLift);

    // The noise lies flat on the side that the face looks to.
    vec3 side = abs(aNormal.xyz);
    vec2 spot = side.y > 0.6 ? aPlace.xz : (side.x > side.z ? aPlace.zy : aPlace.xy);
    vMore = vec4(spot * 1.1, aNormal.w * (1.0 - glow), glow);
    vMap = (uShadow * vec4(place + normal * 0.03, 1.0)).xyz - vec3(0.0, 0.0, 0.0012);
#ifdef STILL
    vLit = answer.Lit;
    vKeyed = answer.Keyed;
    vStone = dot(colour, vec3(0.3, 0.6, 0.1)) * aSurface.z * (1.0 - glow);
#else
    Fog fog = FogAt(place, glow);
    vLit = mix(answer.Lit, fog.Colour, fog.Cover);
    vKeyed = answer.Keyed * ((1.0 - fog.Cover) * PoolAt(place));
    vMore.w *= fog.Open;
#endif
#if defined(STILL) || defined(DISSOLVING)
    vPlace = place;
#endif
    gl_Position = uView * vec4(place, 1.0);
}
