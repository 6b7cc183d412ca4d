// How a surface answers the light of its scene. Facets are small, so it is asked at their corners. Only fog and pool need
// more places on what stands still, which has long walls.
#include "scene.glsl"

struct Surface {
    vec3 Place, Normal, Colour;
    float Glow, Gloss, Shade;   // shade: 1 in the open
};
struct Answer {
    vec3 Lit, Keyed;   // without the key light, and what that adds where no shadow falls
};
struct Fog {
    vec3 Colour;
    float Cover, Open;   // how much lies before a thing that does not glow, and what is left of that thing's own glow
};

Answer AnswerOf(Surface s, float lift) {
    Answer a;
    vec3 view = normalize(uEye.xyz - s.Place);
    a.Lit = s.Colour * lift * mix(uGround.rgb, uSky.rgb, s.Normal.y * 0.5 + 0.5) * s.Shade * s.Shade;
    for (int i = 0; i < int(uFogMore.w); i++) {
        vec3 way = uLamps[i].xyz - s.Place;
        float far = length(way), near = clamp(1.0 - far / uLamps[i].w, 0.0, 1.0);
        a.Lit += s.Colour * uLampColours[i].rgb *
                 (near * near / (1.0 + 1.2 * far * far) * clamp(dot(s.Normal, way / far) * 0.7 + 0.3, 0.0, 1.0) * s.Shade);
    }
    float grazing = 1.0 - max(dot(s.Normal, view), 0.0);
    a.Lit += uRim.rgb * (grazing * grazing * grazing * s.Shade * smoothstep(-0.3, 0.6, s.Normal.y + 0.2) * (0.35 + 0.65 * s.Gloss) * 0.7);

    float gleam = s.Gloss * pow(max(dot(s.Normal, normalize(uKeyDirection.xyz + view)), 0.0), mix(8.0, 48.0, s.Gloss)) * 0.9 * s.Shade;
    float facing = clamp(dot(s.Normal, uKeyDirection.xyz) * 0.92 + 0.08, 0.0, 1.0) * mix(1.0, s.Shade, 0.35);
    a.Keyed = uKey.rgb * (s.Colour * lift * facing + gleam);

    vec3 glowing = s.Colour * (1.15 + 0.65 * max(s.Normal.y, 0.0));
    a.Lit = mix(a.Lit, glowing, s.Glow);
    a.Keyed *= 1.0 - s.Glow;
    return a;
}

/// The key light makes a pool in the middle of the floor.
float PoolAt(vec3 place) {
    float middle = smoothstep(uPool.w, uPool.z, length((place.xz - uPool.xy) * vec2(1.0, 0.82)));
    return mix(0.22, 1.0, middle * smoothstep(-2.2, -0.1, place.y));
}

Fog FogAt(vec3 place, float glow) {
    float beyond = smoothstep(uFogReach.z, uFogReach.z + uFogReach.w, length(place.xz - uFogReach.xy));
    float below = 1.0 - exp(-max(-place.y - 0.25, 0.0) * uFogMore.x);
    float cover = max(max(beyond, below), smoothstep(uFogMore.y, uFogMore.z, place.y));
    // The haze hangs just below the floor. Further down all has the ground's colour, so no foot of a wall is seen there.
    float haze = below * 1.2 * smoothstep(0.75, 0.4, below);
    vec3 colour = mix(uFogNear.rgb, uFogDeep.rgb, haze * (1.0 - beyond));
    cover = max(cover, smoothstep(0.4, 0.8, below));
    return Fog(colour, cover * (1.0 - glow * 0.6), 1.0 - cover);
}

/// Bright colours are pressed together as a whole, not channel by channel: gold stays gold.
vec3 Pressed(vec3 colour) {
    float most = max(colour.r, max(colour.g, colour.b));
    if (most <= 0.70) return colour;
    float to = 0.70 + 0.30 * (1.0 - exp((0.70 - most) / 0.42));
    return mix(colour * (to / most), vec3(to), 0.30 * smoothstep(1.1, 4.0, most));
}
