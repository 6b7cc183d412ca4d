// Tile marks. A tile knows its neighbours, so a region has one rounded border. None of it feeds the glow.
in vec2 vAt, vFloor;   // in the tile, -0.5 to 0.5; on the floor
flat in int vKind, vNeighbours;
out vec4 oColour;

const vec3 kMint = vec3(0.12, 0.78, 0.58), kSaffron = vec3(1.0, 0.50, 0.08), kCoral = vec3(0.95, 0.13, 0.10);
const vec3 kCream = vec3(1.0, 0.93, 0.78), kGrey = vec3(0.42, 0.46, 0.62), kDark = vec3(0.02, 0.05, 0.07);

/// How far the border of the marked region is away.
float ToBorder(vec2 p) {
    vec2 reach = vec2(0.465);
    const float kRound = 0.13;
    bool east = p.x > 0.0, south = p.y > 0.0;
    bool besideX = (vNeighbours & (east ? 1 : 2)) != 0, besideZ = (vNeighbours & (south ? 4 : 8)) != 0;
    bool across = (vNeighbours & (east ? (south ? 16 : 32) : (south ? 64 : 128))) != 0;
    vec2 q = abs(p);
    if (besideX && besideZ) {
        if (across) return 1.0;
        return max(length(0.5 - q) - 0.5 + reach.x, 0.0);   // an inner corner, which joins the lines of its neighbours
    }
    if (besideX) return reach.y - q.y;
    if (besideZ) return reach.x - q.x;
    vec2 d = q - (reach - kRound);
    return kRound - length(max(d, 0.0)) - min(max(d.x, d.y), 0.0);
}

/// The middle line of the path through this tile.
float ToPath(vec2 p) {
    bool east = (vNeighbours & 1) != 0, west = (vNeighbours & 2) != 0, south = (vNeighbours & 4) != 0, north = (vNeighbours & 8) != 0;
    if ((east || west) && (south || north)) {
        vec2 q = (p - vec2(east ? 0.5 : -0.5, south ? 0.5 : -0.5)) * vec2(east ? -1.0 : 1.0, south ? -1.0 : 1.0);
        return q.x < 0.0 || q.y < 0.0 ? 1.0 : abs(length(q) - 0.5);
    }
    float d = 1.0;
    vec2 a = abs(p);
    if (east) d = min(d, max(a.y, -p.x));
    if (west) d = min(d, max(a.y, p.x));
    if (south) d = min(d, max(a.x, -p.y));
    if (north) d = min(d, max(a.x, p.y));
    return d;
}

vec4 Paint(vec3 colour, float cover) { return vec4(colour * cover, cover); }
void Over(vec4 paint) { oColour = paint + oColour * (1.0 - paint.a); }

void main() {
    float soft = fwidth(vAt.x) + fwidth(vAt.y) * 0.5, middle = length(vAt);
    oColour = vec4(0.0);
    if (vKind <= 2 || vKind == 4 || vKind == 6 || vKind == 7) {   // regions
        float border = ToBorder(vAt), inside = smoothstep(0.0, soft, border);
        float line = smoothstep(0.017 + soft, 0.017, abs(border - 0.02));
        if (vKind == 0) {
            float bare = (vNeighbours & 256) != 0 ? 0.0 : 1.0;   // what lies there keeps its own colours
            oColour = Paint(kMint * 0.8, bare * inside * (0.05 + 0.22 * smoothstep(0.26, 0.0, border)));
            Over(Paint(kDark, smoothstep(0.045 + soft, 0.030, abs(border - 0.030)) * 0.55));   // on a floor as bright as the line
            Over(Paint(kMint, line * 0.95));
            Over(Paint(kMint, bare * smoothstep(0.030 + soft, 0.030, middle) * 0.6));
        } else if (vKind == 1) {
            Over(Paint(kSaffron + vec3(0.0, 0.08, 0.02), line));
        } else if (vKind == 2) {
            oColour = Paint(kSaffron * 0.9, inside * (0.22 + 0.30 * smoothstep(0.32, 0.0, border)));
            Over(Paint(kSaffron * 1.05 + vec3(0.0, 0.10, 0.03), smoothstep(0.024 + soft, 0.024, abs(border - 0.027))));
        } else if (vKind == 4) {
            oColour = Paint(kDark, inside * 0.42);   // nothing lights up where nothing will happen
            Over(Paint(kGrey, line));
        } else if (vKind == 6) {
            float across = (vFloor.x + vFloor.y) * 3.0, width = fwidth(across);
            float stripe = smoothstep(0.25 - width, 0.25 + width, abs(fract(across) - 0.5));
            oColour = Paint(mix(kDark, kCoral + vec3(0.05, 0.12, 0.08), stripe), inside * (0.40 + 0.20 * stripe));
            Over(Paint(kCoral, line * 0.95));
        } else {
            oColour = Paint(kCoral * 0.95, inside * (0.40 + 0.25 * smoothstep(0.32, 0.0, border)));
            Over(Paint(kCoral + vec3(0.05, 0.10, 0.06), smoothstep(0.024 + soft, 0.024, abs(border - 0.027))));
        }
    } else if (vKind == 3) {   // a cross in the aimed tile
        vec2 a = abs(vAt);
        float ring = smoothstep(0.026 + soft, 0.026, abs(middle - 0.24));
        float arms = smoothstep(0.026 + soft, 0.026, min(a.x, a.y)) * step(0.16, middle) * smoothstep(0.38 + soft, 0.38, middle);
        oColour = Paint(vec3(0.06, 0.03, 0.02), smoothstep(0.40, 0.1, middle) * 0.35);
        Over(Paint(vec3(1.0, 0.86, 0.55), max(max(ring, arms), smoothstep(0.055 + soft, 0.055, middle))));
    } else if (vKind == 5) {   // struck out: not there
        float strokes = abs(abs(vAt.x) - abs(vAt.y)) * 0.7071;
        oColour = Paint(kDark, smoothstep(0.085 + soft, 0.06, strokes) * smoothstep(0.34 + soft, 0.34, middle) * 0.7);
        Over(Paint(kCoral + vec3(0.05, 0.12, 0.08), smoothstep(0.042 + soft, 0.042, strokes) * smoothstep(0.30 + soft, 0.30, middle)));
    } else if (vKind == 8) {   // path
        float way = ToPath(vAt);
        bool ends = (vNeighbours & (vNeighbours - 1)) == 0;   // in the dot of the ring, where it needs no edge
        float edge = ends ? smoothstep(0.08, 0.08 + soft, middle) : 1.0;
        oColour = Paint(kDark, smoothstep(0.085 + soft, 0.055, way) * 0.55 * edge);
        Over(Paint(kCream, smoothstep(0.042 + soft, 0.042, way)));
    } else if (vKind == 9) {   // its end
        oColour = Paint(kDark, smoothstep(0.30 + soft, 0.30, middle) * 0.35);
        Over(Paint(kCream, max(smoothstep(0.032 + soft, 0.032, abs(middle - 0.29)), smoothstep(0.10 + soft, 0.10, middle))));
    } else {   // rings under units
        vec3 colour = vKind == 10 ? kSaffron + vec3(0.0, 0.08, 0.02) : vKind == 11 ? kCoral : kMint;
        oColour = Paint(colour, smoothstep(0.42, 0.25, middle) * 0.10 + smoothstep(0.41 + soft, 0.41, middle) * 0.10);
        Over(Paint(colour, smoothstep(0.020 + soft, 0.020, abs(middle - 0.41))));
    }
}
