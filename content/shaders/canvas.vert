// One record for each quad; its four corners follow from their number.
layout(location = 0) in vec2 aCentre;
layout(location = 1) in vec2 aRight;
layout(location = 2) in vec2 aDown;
layout(location = 3) in vec2 aHalf;
layout(location = 4) in vec4 aShape;
layout(location = 5) in vec4 aTop;
layout(location = 6) in vec4 aBottom;
layout(location = 7) in vec4 aPart;

uniform vec2 uSize;

out vec2 vPlace;      // in the quad's own units, the centre is 0
out vec2 vPicture;    // in the texture
out vec2 vPixel;      // on the screen, y down
out vec4 vColour;     // multiplied by its alpha
flat out vec2 vHalf;
flat out vec4 vShape;
flat out float vSharp;   // pixels for each of the quad's units

void main() {
    vec2 corner = vec2((gl_VertexID & 1) * 2 - 1, (gl_VertexID & 2) - 1);
    vec4 colour = corner.y < 0.0 ? aTop : aBottom;
    vColour = vec4(colour.rgb * colour.a, colour.a);
    // Shapes with a smooth edge need the pixels that it touches from outside: one more all around.
    if (aShape.x < 1.5 || (aShape.x > 3.5 && aShape.y >= 0.0))
        corner *= 1.0 + 1.0 / max(vec2(length(aRight), length(aDown)), 0.5);
    vPlace = corner * aHalf;
    vPicture = mix(aPart.xy, aPart.zw, corner * 0.5 + 0.5);
    vPixel = aCentre + corner.x * aRight + corner.y * aDown;
    vHalf = aHalf;
    vShape = aShape;
    vSharp = length(aRight) / max(aHalf.x, 1e-5);
    gl_Position = vec4(vPixel.x / uSize.x * 2.0 - 1.0, 1.0 - vPixel.y / uSize.y * 2.0, 0.0, 1.0);
}
