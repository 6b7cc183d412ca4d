// Everything flat. The kind of a shape is vShape.x; what the other three numbers mean stands at each kind.
//
// Slow devices compute every branch for every pixel, so the kinds are spread over four programs (Canvas2D chooses by the
// kind): BOXES for what covers most of the screen, LETTERS, PICTURES, and SHAPES for all that is rare or small. ROUND is
// added where a mask with round corners cuts.
in vec2 vPlace, vPicture, vPixel;
in vec4 vColour;
flat in vec2 vHalf;
flat in vec4 vShape;
flat in float vSharp;
out vec4 oColour;

uniform sampler2D uPictures, uLetters;
uniform vec4 uRound, uRoundInner;   // what is drawn stays inside these boxes
uniform vec2 uRoundRadii;           // 0: the box is not used
uniform vec4 uSoft;                 // the heights between which things appear and fade; all 0: nowhere

const float kTurn = 6.2831853;

/// The distance to the edge of a box with round corners; negative inside.
float Box(vec2 p, vec2 halfSize, float radius) {
    vec2 d = abs(p) - halfSize + radius;
    return length(max(d, 0.0)) + min(max(d.x, d.y), 0.0) - radius;
}

#ifdef BOXES
// 0 box: corner radius
// 1 frame: corner radius, thickness
// 2 soft shadow: corner radius, softness
vec4 Draw() {
    bool isFrame = vShape.x == 1.0, isShadow = vShape.x == 2.0;
    float d = Box(vPlace, isShadow ? vHalf - vShape.z : vHalf, vShape.y);
    if (isFrame) d = abs(d + vShape.z * 0.5) - vShape.z * 0.5;
    float cover = clamp(0.5 - d * (isShadow ? 0.5 / vShape.z : vSharp), 0.0, 1.0);
    float soft = cover * cover * (3.0 - 2.0 * cover);
    return vColour * (isShadow ? soft * soft : cover);
}
#endif

#ifdef LETTERS
// 3 letter or icon
vec4 Draw() { return vColour * texture(uLetters, vPicture).r; }
#endif

#ifdef PICTURES
// 4 picture: corner radius (-1: hard edges), greyness, share of the height that fades out
vec4 Draw() {
    vec4 picture = texture(uPictures, vPicture);
    float grey = dot(picture.rgb, vec3(0.30, 0.59, 0.11));
    picture.rgb = mix(picture.rgb, grey * vec3(0.86, 0.93, 1.12), vShape.z);
    float cover = vShape.y < 0.0 ? 1.0 : clamp(0.5 - Box(vPlace, vHalf, vShape.y) * vSharp, 0.0, 1.0);
    if (vShape.w > 0.0) cover *= smoothstep(1.0, 1.0 - vShape.w, vPlace.y / vHalf.y * 0.5 + 0.5);
    return vec4(picture.rgb * vColour.rgb, picture.a * vColour.a) * cover;
}
#endif

#ifdef SHAPES
/// The distance to the edge of a hexagon that stands on a corner.
float Hexagon(vec2 p, float radius) {
    p = abs(p.yx);
    return max(p.x * 0.866 + p.y * 0.5, p.y) - radius;
}

float Smooth(float distance) { return clamp(0.5 - distance * vSharp, 0.0, 1.0); }

vec4 Draw() {
    int kind = int(vShape.x + 0.5);
    float far = length(vPlace / vHalf);
    if (kind == 5) {   // round light, added to what lies below; 1: covers it instead
        float cover = smoothstep(1.0, 0.0, far);
        cover *= cover * (3.0 - 2.0 * cover);
        return vec4(vColour.rgb, vColour.a * vShape.y) * cover;
    }
    if (kind == 6)   // hexagon: corner radius
        return vColour * Smooth(Hexagon(vPlace, vHalf.x * 0.92 - vShape.y) - vShape.y);
    if (kind == 7) {   // rays of light: how many, turn in radians
        float at = (atan(vPlace.y, vPlace.x) + vShape.z) / kTurn * vShape.y;
        float broad = abs(fract(at) - 0.5) * 2.0, fine = abs(fract(at * 0.5 + 0.21) - 0.5) * 2.0;
        float cover = smoothstep(0.44, 0.62, broad) * 0.75 + smoothstep(0.5, 0.8, fine) * 0.35;
        return vec4(vColour.rgb, 0.0) * cover * smoothstep(1.0, 0.15, far) * smoothstep(0.0, 0.12, far);
    }
    if (kind == 8) {   // ring: thickness, the part that is drawn (0 to 1, clockwise from the top)
        float radius = length(vPlace), width = vShape.y * 0.5;
        float at = fract(atan(vPlace.x, -vPlace.y) / kTurn + 1.0);
        float cover = Smooth(abs(radius - vHalf.x + width) - width);
        if (at > vShape.z) cover *= Smooth(min(at - vShape.z, 1.0 - at) * kTurn * radius);
        return vColour * cover;
    }
    // 9 door: a box with another radius below; radius, lower radius, thickness of the line (0: filled)
    // 10 dashes: a frame that is not whole; radius, thickness
    bool isDoor = kind == 9;
    float d = Box(vPlace, vHalf, isDoor && vPlace.y > 0.0 ? vShape.z : vShape.y);
    float width = isDoor ? vShape.w : vShape.z;
    if (width > 0.0) d = abs(d + width * 0.5) - width * 0.5;
    float along = abs(vPlace.x) / vHalf.x > abs(vPlace.y) / vHalf.y ? vPlace.y : vPlace.x;
    return vColour * Smooth(d) * (isDoor ? 1.0 : smoothstep(0.28, 0.22, abs(fract(along / 26.0) - 0.5)));
}
#endif

#ifdef ROUND
float Inside(vec4 box, float radius) {
    vec2 middle = (box.xy + box.zw) * 0.5;
    return radius > 0.0 ? clamp(0.5 - Box(vPixel - middle, box.zw - middle, radius), 0.0, 1.0) : 1.0;
}

float Faded() {
    if (uSoft.w <= 0.0) return 1.0;
    vec2 shares = clamp((vPixel.y - uSoft.xw) / vec2(max(uSoft.y - uSoft.x, 0.5), min(uSoft.z - uSoft.w, -0.5)), 0.0, 1.0);
    shares *= shares * (3.0 - 2.0 * shares);
    return shares.x * shares.y;
}
#endif

void main() {
    oColour = Draw();
#ifdef ROUND
    oColour *= Inside(uRound, uRoundRadii.x) * Inside(uRoundInner, uRoundRadii.y) * Faded();
#endif
}
