#include "scene.glsl"
layout(location = 0) in vec3 aPlace;
layout(location = 1) in vec2 aSize;
layout(location = 2) in vec4 aColour;
layout(location = 3) in int aKind;
layout(location = 4) in float aTurn;
out vec2 vAt;
flat out vec4 vColour;
flat out int vKind;
void main() {
    vAt = vec2((gl_VertexID & 1) * 2 - 1, (gl_VertexID & 2) - 1);
    vColour = aColour;
    vKind = aKind;
    vec2 p = vAt * aSize;
    p = vec2(p.x * cos(aTurn) - p.y * sin(aTurn), p.x * sin(aTurn) + p.y * cos(aTurn));
    gl_Position = uView * vec4(aPlace + uRight.xyz * p.x + uUp.xyz * p.y, 1.0);
}
