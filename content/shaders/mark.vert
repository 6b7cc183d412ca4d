#include "scene.glsl"
layout(location = 0) in vec2 aCentre;
layout(location = 1) in ivec2 aKind;   // and its neighbours
layout(location = 2) in float aSize;
out vec2 vAt, vFloor;
flat out int vKind, vNeighbours;
void main() {
    vAt = vec2((gl_VertexID & 1) * 2 - 1, (gl_VertexID & 2) - 1) * 0.5;
    vFloor = aCentre + vAt * aSize;
    vKind = aKind.x;
    vNeighbours = aKind.y;
    // A little higher for each kind, so that those which share a tile do not fight.
    gl_Position = uView * vec4(vFloor.x, 0.012 + 0.0015 * float(aKind.x), vFloor.y, 1.0);
    // Over what lies on the floor, such as the plate of a trap, which is a twentieth of a tile high.
    gl_Position.z -= 0.0012 * gl_Position.w;
}
