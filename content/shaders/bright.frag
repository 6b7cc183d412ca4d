// What glows, at a quarter of the size.
in vec2 vAt;
out vec4 oColour;
uniform sampler2D uPicture;
uniform vec2 uStep;
vec3 Glowing(vec2 at) {
    vec4 colour = texture(uPicture, at);
    return colour.rgb * colour.a;
}
void main() {
    oColour = vec4((Glowing(vAt - uStep) + Glowing(vAt + uStep) + Glowing(vAt + vec2(uStep.x, -uStep.y)) +
                    Glowing(vAt + vec2(-uStep.x, uStep.y))) * 0.25, 1.0);
}
