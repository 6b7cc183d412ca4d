// All that lies softly over the picture, gathered at a quarter of its size: both glows (as their square roots, so that faint
// light has enough steps) and, in a, the darkness towards the corners.
in vec2 vAt;
out vec4 oColour;
uniform sampler2D uNearGlow, uFarGlow;
uniform float uBloom, uVignette;
uniform vec4 uSpot;   // where, half its width, and how dark it is around it
uniform float uHeight;   // of the picture, in widths
void main() {
    vec3 glow = (texture(uNearGlow, vAt).rgb * 0.55 + texture(uFarGlow, vAt).rgb * 0.95) * uBloom;
    vec2 away = (vAt - vec2(0.5, 0.53)) * vec2(1.0, 1.15);
    float far = length((vAt - uSpot.xy) * vec2(1.0, uHeight)) / uSpot.z;
    float dark = smoothstep(0.28, 0.80, length(away)) * uVignette;
    oColour = vec4(sqrt(glow * 0.5), mix(dark, 1.6, smoothstep(0.7, 1.9, far) * uSpot.w));
}
