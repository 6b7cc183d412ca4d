// The part of the picture that holds the touched figure.
uniform vec4 uPart;   // left, bottom, right, top, in parts of the picture
out vec2 vAt;
void main() {
    vAt = mix(uPart.xy, uPart.zw, vec2(gl_VertexID & 1, gl_VertexID >> 1));
    gl_Position = vec4(vAt * 2.0 - 1.0, 0.0, 1.0);
}
