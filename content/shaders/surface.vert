#include "scene.glsl"
layout(location = 0) in vec3 aPlace;
layout(location = 1) in vec4 aNormal;    // w: grain
layout(location = 2) in vec4 aColour;    // w: glow
layout(location = 3) in vec4 aSurface;   // joint, gloss, shade

uniform vec4 uJoints[84];   // three rows for each joint, or for each copy of a piece

out vec3 vPlace, vNormal, vColour, vOwn;
out vec4 vSurface;   // glow, gloss, shade, grain

void main() {
    int joint = (int(aSurface.x * 255.0 + 0.5) + gl_InstanceID) * 3;
    vec4 x = uJoints[joint], y = uJoints[joint + 1], z = uJoints[joint + 2], own = vec4(aPlace, 1.0);
    vPlace = vec3(dot(x, own), dot(y, own), dot(z, own));
    vNormal = vec3(dot(x.xyz, aNormal.xyz), dot(y.xyz, aNormal.xyz), dot(z.xyz, aNormal.xyz));
    vOwn = aPlace;
    vColour = aColour.rgb * aColour.rgb * (aColour.rgb * 0.305 + 0.682) + aColour.rgb * 0.0125;   // seen colour to light
    vSurface = vec4(aColour.a, aSurface.yz, aNormal.w);
    gl_Position = uView * vec4(vPlace, 1.0);
}
