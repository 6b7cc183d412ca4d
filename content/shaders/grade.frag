// From amounts of light to what the screen shows, with the glow, a little contrast, cool shadows and warm lights.
#include "dither.glsl"
in vec2 vAt;
out vec4 oColour;
uniform sampler2D uPicture, uNearGlow, uFarGlow;
uniform float uBloom, uVignette;

/// Light to seen colour (sRGB), good to half a step and much quicker than pow.
vec3 Seen(vec3 light) {
    vec3 a = sqrt(light), b = sqrt(a), c = sqrt(b);
    return max(0.585122381 * a + 0.783140355 * b - 0.368262736 * c, light * 12.92 * step(light, vec3(0.0031308)));
}

void main() {
    vec3 colour = texture(uPicture, vAt).rgb;
    colour += (texture(uNearGlow, vAt).rgb * 0.55 + texture(uFarGlow, vAt).rgb * 0.95) * uBloom;
    float most = max(colour.r, max(colour.g, colour.b));
    if (most > 0.80) {   // bright colours keep most of their hue
        float to = 0.80 + 0.20 * (1.0 - exp((0.80 - most) / 0.35));
        colour = mix(min(colour, vec3(1.0)), colour * (to / most), 0.55);
    }
    colour = Seen(colour);
    float bright = dot(colour, vec3(0.299, 0.587, 0.114));
    colour = mix(colour, colour * colour * (3.0 - 2.0 * colour), 0.28);
    colour = mix(vec3(bright), colour, 1.10);
    colour *= mix(vec3(0.93, 0.95, 1.10), vec3(1.04, 1.0, 0.95), smoothstep(0.10, 0.70, bright));
    vec2 out_ = (vAt - vec2(0.5, 0.53)) * vec2(1.0, 1.15);
    colour *= mix(vec3(1.0), vec3(0.42, 0.40, 0.62), smoothstep(0.28, 0.80, length(out_)) * uVignette);
    oColour = vec4(colour + Dither(), 1.0);
}
