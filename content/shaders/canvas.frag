// Everything flat. The kind of a shape is vShape.x; what the other three numbers mean stands at each kind.
in vec2 vPlace, vPicture, vPixel;
flat in vec2 vHalf;
flat in vec4 vShape, vTop, vBottom;
out vec4 oColour;

uniform sampler2D uPictures, uLetters;
uniform vec4 uRound, uRoundInner;   // what is drawn stays inside these boxes
uniform vec2 uRoundRadii;           // 0: the box is not used

const float kTurn = 6.2831853;

/// The distance to the edge of a box with round corners; negative inside.
float Box(vec2 p, vec2 halfSize, float radius) {
    vec2 d = abs(p) - halfSize + radius;
    return length(max(d, 0.0)) + min(max(d.x, d.y), 0.0) - radius;
}

/// The same with another radius below, if `lower` is given: radius plus 1.
float Door(vec2 p, vec2 halfSize, float radius, float lower) {
    return Box(p, halfSize, lower > 0.0 && p.y > 0.0 ? lower - 1.0 : radius);
}

/// The same for a hexagon that stands on a corner.
float Hexagon(vec2 p, float radius) {
    p = abs(p.yx);
    return max(p.x * 0.866 + p.y * 0.5, p.y) - radius;
}

float Inside(vec4 box, float radius) {
    return radius > 0.0 ? clamp(0.5 - Box(vPixel - (box.xy + box.zw) * 0.5, (box.zw - box.xy) * 0.5, radius), 0.0, 1.0)
                        : 1.0;
}

void main() {
    int kind = int(vShape.x + 0.5);
    float pixel = fwidth(vPlace.x) + 1e-5;
    vec4 colour = mix(vTop, vBottom, clamp(vPlace.y / max(vHalf.y, 1e-5) * 0.5 + 0.5, 0.0, 1.0));
    float cover = 1.0;
    bool light = false;   // is added to what lies below

    if (kind == 0) {          // box: corner radius, lower radius + 1 if it differs
        cover = clamp(0.5 - Door(vPlace, vHalf, vShape.y, vShape.z) / pixel, 0.0, 1.0);
    } else if (kind == 1) {   // frame: corner radius, thickness, lower radius + 1 if it differs; thickness < 0: dashes
        float d = Door(vPlace, vHalf, vShape.y, vShape.w), width = abs(vShape.z);
        cover = clamp(0.5 - (abs(d + width * 0.5) - width * 0.5) / pixel, 0.0, 1.0);
        if (vShape.z < 0.0) {
            float along = abs(vPlace.x) / vHalf.x > abs(vPlace.y) / vHalf.y ? vPlace.y : vPlace.x;
            cover *= smoothstep(0.28, 0.22, abs(fract(along / 26.0) - 0.5));
        }
    } else if (kind == 2) {   // soft shadow: corner radius, softness
        float d = Box(vPlace, vHalf - vShape.z, vShape.y);
        cover = smoothstep(vShape.z, -vShape.z, d);
        cover *= cover;
    } else if (kind == 3) {   // letter or icon
        cover = texture(uLetters, vPicture).r;
    } else if (kind == 4) {   // picture: corner radius (-1: hard edges), greyness, share of the height that fades out
        vec4 picture = texture(uPictures, vPicture);
        float grey = dot(picture.rgb, vec3(0.30, 0.59, 0.11));
        picture.rgb = mix(picture.rgb, grey * vec3(0.86, 0.93, 1.12), vShape.z);
        if (vShape.y >= 0.0) cover = clamp(0.5 - Box(vPlace, vHalf, vShape.y) / pixel, 0.0, 1.0);
        if (vShape.w > 0.0) cover *= smoothstep(1.0, 1.0 - vShape.w, vPlace.y / vHalf.y * 0.5 + 0.5);
        oColour = vec4(picture.rgb * colour.rgb, picture.a) * cover * colour.a;
    } else if (kind == 5) {   // round light: 1 to cover instead of adding
        cover = smoothstep(1.0, 0.0, length(vPlace / vHalf));
        cover *= cover * (3.0 - 2.0 * cover);
        light = vShape.y < 0.5;
    } else if (kind == 6) {   // hexagon: corner radius
        cover = clamp(0.5 - (Hexagon(vPlace, vHalf.x * 0.92 - vShape.y) - vShape.y) / pixel, 0.0, 1.0);
    } else if (kind == 7) {   // turning rays of light: how many, turn in radians
        float far = length(vPlace / vHalf), at = (atan(vPlace.y, vPlace.x) + vShape.z) / kTurn * vShape.y;
        float broad = abs(fract(at) - 0.5) * 2.0, fine = abs(fract(at * 0.5 + 0.21) - 0.5) * 2.0;
        cover = smoothstep(0.44, 0.62, broad) * 0.75 + smoothstep(0.5, 0.8, fine) * 0.35;
        cover *= smoothstep(1.0, 0.15, far) * smoothstep(0.0, 0.12, far);
        light = true;
    } else if (kind == 8) {   // ring: thickness, the part that is drawn (0 to 1, clockwise from the top)
        float radius = length(vPlace), width = vShape.y * 0.5;
        float at = fract(atan(vPlace.x, -vPlace.y) / kTurn + 1.0);
        cover = clamp(0.5 - (abs(radius - vHalf.x + width) - width) / pixel, 0.0, 1.0);
        if (at > vShape.z) cover *= clamp(0.5 - min(at - vShape.z, 1.0 - at) * kTurn * radius / pixel, 0.0, 1.0);
    }

    if (kind != 4) oColour = vec4(colour.rgb, light ? 0.0 : 1.0) * colour.a * cover;
    oColour *= Inside(uRound, uRoundRadii.x) * Inside(uRoundInner, uRoundRadii.y);
}
