// From amounts of light to what the screen shows, with the glow, a little contrast, cool shadows and warm lights. It runs for
// every pixel of every frame, so its curves are short sums.
#include "dither.glsl"
in vec2 vAt;
out vec4 oColour;
uniform sampler2D uPicture, uVeil;

/// Light to seen colour (sRGB) with an S-curve of 28%, good to two steps of 255 everywhere.
vec3 Seen(vec3 light) {
    vec3 s = sqrt(light);
    return s * (0.376 + s * (4.69906 + s * (-11.21555 + s * (11.52092 - s * 4.38732))));
}

void main() {
    vec4 veil = texture(uVeil, vAt);
    vec3 colour = texelFetch(uPicture, ivec2(gl_FragCoord.xy), 0).rgb + veil.rgb * veil.rgb * 2.0;
    // Bright colours keep most of their hue.
    float most = max(max(colour.r, colour.g), max(colour.b, 0.80)), over = (most - 0.80) * 2.86;
    float to = 1.0 - 0.20 / (1.0 + over + 0.5 * over * over);
    colour = Seen(mix(min(colour, 1.0), colour * (to / most), 0.55));
    float bright = dot(colour, vec3(0.299, 0.587, 0.114));
    colour = (colour * 1.10 - bright * 0.10) * mix(vec3(0.93, 0.95, 1.10), vec3(1.04, 1.0, 0.95), smoothstep(0.08, 0.73, bright));
    oColour = vec4(colour * (1.0 - vec3(0.58, 0.60, 0.38) * veil.a) + Dither(), 1.0);
}
