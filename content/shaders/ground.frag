// What stands behind everything: two colours from top to foot.
in vec2 vAt;
layout(location = 0) out vec4 oColour;
layout(location = 1) out vec4 oShaded;
uniform vec3 uAbove, uBelow;
void main() {
    oColour = vec4(mix(uBelow, uAbove, smoothstep(0.0, 1.0, vAt.y)), 0.0);
    oShaded = oColour;
}
