/// Breaks up the steps between neighbouring dark tones: half a step up or down, evenly spread.
float Dither() {
    return (fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5) / 255.0;
}
