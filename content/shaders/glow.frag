in vec2 vAt;
flat in vec4 vColour;
flat in int vKind;
out vec4 oColour;
void main() {
    float light;
    if (vKind == 0) {          // soft light
        light = max(1.0 - length(vAt), 0.0);
        light *= light * (3.0 - 2.0 * light);
    } else if (vKind == 1) {   // shaft
        light = 1.0 - vAt.x * vAt.x;
        light *= light * smoothstep(-1.0, -0.2, vAt.y) * smoothstep(1.0, 0.0, vAt.y);
    } else {                   // speck
        light = smoothstep(1.0, 0.6, length(vAt));
    }
    oColour = vec4(vColour.rgb * (light * vColour.a), 0.0);
}
