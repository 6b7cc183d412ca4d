// The cells of the picture on which a moving shadow may lie.
layout(location = 0) in vec2 aCell;
uniform vec2 uCell;   // its size, in parts of the picture
void main() {
    vec2 corner = aCell + vec2(gl_VertexID & 1, gl_VertexID >> 1);
    gl_Position = vec4(corner * uCell * 2.0 - 1.0, 0.0, 1.0);
}
