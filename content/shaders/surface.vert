// What moves: the light is found here, at the corners. See light.glsl.
#include "light.glsl"
layout(location = 0) in vec3 aPlace;
layout(location = 1) in vec4 aNormal;    // w: grain
layout(location = 2) in vec4 aColour;    // w: glow
layout(location = 3) in vec4 aSurface;   // joint, gloss, shade

uniform vec4 uJoints[84];   // three rows for each joint, or for each copy of a piece
uniform float uLift;

#ifdef STILL
out vec3 vPlace, vNormal, vColour, vOwn;
out vec4 vSurface;   // glow, gloss, shade, grain
#else
out vec3 vLit, vKeyed, vMap;
out vec4 vMore;      // place in the noise, grain, glow
#endif
#ifdef DISSOLVING
out vec3 vPlace;
#endif

void main() {
    int joint = (int(aSurface.x * 255.0 + 0.5) + gl_InstanceID) * 3;
    vec4 x = uJoints[joint], y = uJoints[joint + 1], z = uJoints[joint + 2], own = vec4(aPlace, 1.0);
    vec3 place = vec3(dot(x, own), dot(y, own), dot(z, own));
    vec3 normal = normalize(vec3(dot(x.xyz, aNormal.xyz), dot(y.xyz, aNormal.xyz), dot(z.xyz, aNormal.xyz)));
    vec3 colour = aColour.rgb * aColour.rgb * (aColour.rgb * 0.305 + 0.682) + aColour.rgb * 0.0125;   // seen colour to light
    gl_Position = uView * vec4(place, 1.0);
#ifdef STILL
    vPlace = place;
    vNormal = normal;
    vOwn = aPlace;
    vColour = colour;
    vSurface = vec4(aColour.a, aSurface.yz, aNormal.w);
#else
    float glow = aColour.a;
    Answer a = AnswerOf(Surface(place, normal, colour, glow, aSurface.y, aSurface.z), uLift);
    vLit = mix(mix(a.Lit, a.Glowing, glow), a.Fog, a.Fogged);
    vKeyed = a.Keyed * ((1.0 - glow) * (1.0 - a.Fogged));
    vMap = (uShadow * vec4(place + normal * 0.03, 1.0)).xyz - vec3(0.0, 0.0, 0.0012);
    vec3 side = abs(aNormal.xyz);
    vMore = vec4((side.y > 0.6 ? aPlace.xz : (side.x > side.z ? aPlace.zy : aPlace.xy)) * 1.1, aNormal.w * (1.0 - glow), glow * a.Open);
#endif
#ifdef DISSOLVING
    vPlace = place;
#endif
}
