// Every shape of an effect is a formula, so there are no textures to load. The numbers are those of EffectShape.
in vec2 vAt;
flat in vec2 vForm;          // shape, its free number
flat in vec4 vColour;
flat in vec3 vCore;
out vec4 oColour;

const float kRound = 6.2831853;

float Polygon(vec2 p, float corners, float turn) {
    float angle = atan(p.x, p.y) + turn, part = kRound / corners;
    return cos(floor(0.5 + angle / part) * part - angle) * length(p);
}

void main() {
    int shape = int(vForm.x + 0.5);
    float number = vForm.y;
    vec2 p = vAt;
    float soft = fwidth(p.x) + fwidth(p.y) + 1e-4, r = length(p), cover = 0.0;
    vec3 colour = vColour.rgb, core = vCore;
    bool light = false;   // adds instead of covering
#define INSIDE(distance) clamp(0.5 - (distance) / soft, 0.0, 1.0)

    if (shape == 0) {   // glow
        cover = max(1.0 - r, 0.0);
        cover *= cover * (3.0 - 2.0 * cover);
        light = true;
    } else if (shape == 1) {   // spark: a long diamond with a hot core
        float wide = (1.0 - abs(p.y)) * (p.y > 0.0 ? 0.8 + 0.2 * p.y : 1.0);
        cover = INSIDE(abs(p.x) - wide * 0.8);
        colour = mix(colour, core, INSIDE(abs(p.x) - wide * 0.34));
    } else if (shape == 2) {   // splinter: two facets
        cover = INSIDE(abs(p.x) * 1.5 + abs(p.y) - 1.0);
        colour = mix(colour, core, step(0.0, p.x + p.y * 0.25));
    } else if (shape == 3) {   // glint: four points
        float s = pow(abs(p.x), 0.62) + pow(abs(p.y), 0.62);
        soft *= 1.4;
        cover = INSIDE(s - 1.0);
        colour = mix(colour, core, INSIDE(s - 0.62));
    } else if (shape == 4) {   // star: five points
        float t = atan(p.x, p.y);
        t = abs(mod(t + 0.6283185, 1.2566371) - 0.6283185);
        cover = INSIDE(dot(r * vec2(sin(t), cos(t)) - vec2(0.0, 0.98), vec2(0.9366, 0.3505)));
        colour = mix(colour, core, step(0.0, p.y * 0.7 - p.x));
    } else if (shape == 5) {   // lump: smoke or fire, cut in three tones towards the light; number turns it
        float body = Polygon(p, 9.0, number), middle = Polygon(p - vec2(-0.13, 0.16), 8.0, number + 0.3);
        float top = Polygon(p - vec2(-0.24, 0.30), 7.0, number + 0.7);
        cover = INSIDE(body - 0.94);
        colour = mix(max(colour - 0.45 * (core - colour), colour * 0.5), colour, INSIDE(middle - 0.72));
        colour = mix(colour, core, INSIDE(top - 0.38));
    } else if (shape == 6) {   // flame; number bends its tip
        float t = max(p.y + 0.35, 0.0);
        p.x -= (number - 0.5) * 0.9 * t * t;
        float low = sqrt(max(0.36 - (p.y + 0.38) * (p.y + 0.38), 0.0)) * 1.12, high = 0.67 * pow(max(1.0 - t / 1.33, 0.0), 1.15);
        float wide = p.y < -0.38 ? low : high;
        cover = INSIDE(abs(p.x) - wide);
        colour = mix(colour, core, INSIDE(abs(p.x) - wide * 0.70 + 0.16 * max(p.y + 0.1, 0.0) + 0.02));
        colour = mix(colour, vec3(1.0, 0.86, 0.48), INSIDE(abs(p.x) - wide * 0.42 + 0.22 * t + 0.02));
    } else if (shape == 7) {   // plus
        vec2 f = abs(p);
        cover = INSIDE(min(max(f.x - 0.30, f.y - 0.92), max(f.y - 0.30, f.x - 0.92)));
        colour = mix(colour, core, step(p.x, p.y));
    } else if (shape == 8) {   // flake
        float t = mod(atan(p.x, p.y) + 0.5235988, 1.0471976) - 0.5235988;
        vec2 f = vec2(sin(t), cos(t)) * r;
        float arm = max(abs(f.x) - 0.085, f.y - 0.95);
        cover = INSIDE(min(arm, max(abs(abs(f.x) - (f.y - 0.48) * 0.9) - 0.085, max(0.45 - f.y, f.y - 0.80))));
        colour = mix(colour, core, step(r, 0.5));
    } else if (shape == 9) {   // chevron: an arrow head, up
        cover = INSIDE(max(abs(p.y + abs(p.x) * 0.8 - 0.25) - 0.30, abs(p.x) - 0.86));
        colour = mix(colour, core, step(0.0, p.x));
    } else if (shape == 10) {   // ring; number is half its width
        cover = INSIDE(abs(r - (1.0 - number)) - number);
        colour = mix(core, colour, smoothstep(1.0 - 2.0 * number, 1.0, r));
    } else if (shape == 11) {   // ribbon: from tail to head, its outer edge is hot
        float t = clamp(p.x * 0.5 + 0.5, 0.0, 1.0);
        cover = INSIDE(abs(p.y) - 1.0) * smoothstep(0.0, 0.65, t);
        colour = mix(colour, core, smoothstep(0.15, 0.75, p.y) * smoothstep(0.25, 0.9, t));
    } else if (shape == 12) {   // bolt
        cover = INSIDE(abs(p.y) - 0.52);
        colour = mix(colour, core, INSIDE(abs(p.y) - 0.27));
    } else if (shape == 13) {   // whirl; number turns it
        float s = fract(atan(p.x, p.y) / kRound * 3.0 + pow(r, 0.55) * 2.6 - number);
        cover = smoothstep(0.0, 0.10, s) * smoothstep(0.62, 0.40, s) * smoothstep(1.0, 0.86, r) * smoothstep(0.10, 0.30, r);
        colour = mix(colour, core, smoothstep(0.9, 0.3, r));
    } else if (shape == 14) {   // pane: a hexagon of glass
        float s = Polygon(p, 6.0, 0.0);
        cover = INSIDE(s - 0.94) * mix(0.34, 1.0, smoothstep(0.70 - soft, 0.70 + soft, s));
        colour = mix(colour, core, smoothstep(0.66, 0.74, s));
    } else if (shape == 15) {   // scorch on the floor; number changes its outline
        float t = atan(p.x, p.y), edge = 0.72 + 0.10 * sin(t * 5.0 + number) + 0.07 * sin(t * 9.0 - number * 2.0);
        cover = smoothstep(edge, edge * 0.35, r) * 0.9;
    } else if (shape == 16) {   // rays; number counts them
        float t = abs(fract(atan(p.x, p.y) / kRound * number) - 0.5) * 2.0;
        cover = smoothstep(0.45, 0.8, t) * smoothstep(1.0, 0.1, r);
        light = true;
    } else if (shape == 17) {   // shaft of light
        cover = smoothstep(1.0, 0.2, abs(p.x)) * smoothstep(-1.0, -0.5, p.y) * smoothstep(1.0, -0.2, p.y);
        light = true;
    }
    cover *= vColour.a;
    if (cover < 0.004) discard;
    oColour = vec4(colour * cover, light ? 0.0 : cover);
}
