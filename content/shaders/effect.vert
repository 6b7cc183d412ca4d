#include "scene.glsl"
layout(location = 0) in vec3 aLowerLeft;
layout(location = 1) in vec3 aLowerRight;
layout(location = 2) in vec3 aUpperLeft;
layout(location = 3) in vec3 aUpperRight;
layout(location = 4) in vec4 aForm;   // part of the width (from, to), shape, number
layout(location = 5) in vec4 aColour;
layout(location = 6) in vec4 aCore;
out vec2 vAt;
flat out vec2 vForm;
flat out vec4 vColour, vCore;
void main() {
    bool right = (gl_VertexID & 1) == 1, up = gl_VertexID > 1;
    vAt = vec2(right ? aForm.y : aForm.x, up ? 1.0 : -1.0);
    vForm = aForm.zw;
    vColour = aColour;
    vCore = aCore;
    gl_Position = uView * vec4(up ? (right ? aUpperRight : aUpperLeft) : (right ? aLowerRight : aLowerLeft), 1.0);
}
