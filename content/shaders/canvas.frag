// Everything flat. The kind of a shape is vShape.x; what the other three numbers mean stands at each kind.
in vec2 vPlace, vPicture, vPixel;
flat in vec2 vHalf;
flat in vec4 vShape, vTop, vBottom;
out vec4 oColour;

uniform sampler2D uPictures, uLetters;
uniform vec4 uClip;
uniform float uClipRadius;

/// The distance to the edge of a box with round corners; negative inside.
float Box(vec2 p, vec2 halfSize, float radius) {
    vec2 d = abs(p) - halfSize + radius;
    return length(max(d, 0.0)) + min(max(d.x, d.y), 0.0) - radius;
}

/// The same for a hexagon that stands on a corner.
float Hexagon(vec2 p, float radius) {
    p = abs(p.yx);
    return max(p.x * 0.866 + p.y * 0.5, p.y) - radius;
}

void main() {
    int kind = int(vShape.x + 0.5);
    float pixel = fwidth(vPlace.x) + fwidth(vPlace.y) * 0.01 + 1e-5;
    vec4 colour = mix(vTop, vBottom, clamp(vPlace.y / max(vHalf.y, 1e-5) * 0.5 + 0.5, 0.0, 1.0));
    float cover = 1.0;
    bool light = false;   // is added to what lies below

    if (kind == 0) {          // box: corner radius
        cover = clamp(0.5 - Box(vPlace, vHalf, vShape.y) / pixel, 0.0, 1.0);
    } else if (kind == 1) {   // frame: corner radius, thickness
        float d = Box(vPlace, vHalf, vShape.y);
        cover = clamp(0.5 - (abs(d + vShape.z * 0.5) - vShape.z * 0.5) / pixel, 0.0, 1.0);
    } else if (kind == 2) {   // soft shadow: corner radius, softness
        float d = Box(vPlace, vHalf - vShape.z, vShape.y);
        cover = smoothstep(vShape.z, -vShape.z, d);
        cover *= cover;
    } else if (kind == 3) {   // letter or icon
        cover = texture(uLetters, vPicture).r;
    } else if (kind == 4) {   // picture: corner radius
        vec4 picture = texture(uPictures, vPicture);
        cover = clamp(0.5 - Box(vPlace, vHalf, vShape.y) / pixel, 0.0, 1.0) * colour.a;
        oColour = vec4(picture.rgb * colour.rgb, picture.a) * cover;
        colour = vec4(0.0);
    } else if (kind == 5) {   // round light: 1 to cover instead of adding
        cover = smoothstep(1.0, 0.0, length(vPlace / vHalf));
        cover *= cover * (3.0 - 2.0 * cover);
        light = vShape.y < 0.5;
    } else if (kind == 6) {   // hexagon: corner radius
        cover = clamp(0.5 - (Hexagon(vPlace, vHalf.x * 0.92 - vShape.y) - vShape.y) / pixel, 0.0, 1.0);
    }

    if (kind != 4) oColour = vec4(colour.rgb, light ? 0.0 : 1.0) * colour.a * cover;
    if (uClipRadius > 0.0) {
        vec2 middle = (uClip.xy + uClip.zw) * 0.5;
        oColour *= clamp(0.5 - Box(vPixel - middle, (uClip.zw - uClip.xy) * 0.5, uClipRadius), 0.0, 1.0);
    }
}
