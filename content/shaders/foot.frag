// The soft dark spot under a figure's feet.
in vec2 vAt;
flat in float vStrength;
layout(location = 0) out vec4 oColour;
layout(location = 1) out vec4 oShaded;   // only while the still picture is made
void main() {
    float cover = smoothstep(0.0, 0.75, 1.0 - length(vAt)) * vStrength;
    oColour = vec4(vec3(0.0, 0.0, 0.015) * cover, cover);
    oShaded = oColour;
}
