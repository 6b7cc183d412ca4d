in vec2 vAt;
out vec4 oColour;
uniform sampler2D uMask, uAround;   // the figure, and the same blurred
void main() {
    float line = smoothstep(0.03, 0.11, texture(uAround, vAt).r) * (1.0 - texture(uMask, vAt).r);
    oColour = vec4(1.0, 0.93, 0.80, 1.0) * line;
}
