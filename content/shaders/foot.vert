#include "scene.glsl"
layout(location = 0) in vec4 aPlace;   // w: radius
layout(location = 1) in float aStrength;
out vec2 vAt;
flat out float vStrength;
void main() {
    vAt = vec2((gl_VertexID & 1) * 2 - 1, (gl_VertexID & 2) - 1);
    vStrength = aStrength;
    gl_Position = uView * vec4(aPlace.xyz + vec3(vAt.x, 0.0, vAt.y * 0.9) * aPlace.w, 1.0);
}
