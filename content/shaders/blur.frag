in vec2 vAt;
out vec4 oColour;
uniform sampler2D uPicture;
uniform vec2 uStep;   // along the direction of this pass
void main() {
    oColour = texture(uPicture, vAt) * 0.2270 +
              (texture(uPicture, vAt + uStep * 1.3846) + texture(uPicture, vAt - uStep * 1.3846)) * 0.3162 +
              (texture(uPicture, vAt + uStep * 3.2308) + texture(uPicture, vAt - uStep * 3.2308)) * 0.0703;
}
