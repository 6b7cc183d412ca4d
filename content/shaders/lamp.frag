// The light of an effect on what stands still, whose look is kept: its place follows from the depth, its slope from the
// neighbours.
#include "scene.glsl"
uniform highp sampler2D uDepth;
uniform sampler2D uShaded;
uniform vec2 uPixel;
uniform ivec2 uFrom;
uniform vec4 uLamp;   // place, reach
uniform vec3 uColour;
out vec4 oColour;

void main() {
    ivec2 at = ivec2(gl_FragCoord.xy) + uFrom;
    vec4 place = uFromPicture * vec4(vec3(gl_FragCoord.xy * uPixel, texelFetch(uDepth, at, 0).r) * 2.0 - 1.0, 1.0);
    vec3 spot = place.xyz / place.w, way = uLamp.xyz - spot;
    vec3 normal = normalize(cross(dFdx(spot), dFdy(spot)));
    float far = length(way), near = clamp(1.0 - far / uLamp.w, 0.0, 1.0);
    float light = near * near / (1.0 + 1.2 * far * far) * clamp(dot(normal, way / far) * 0.7 + 0.3, 0.0, 1.0);
    oColour = vec4(uColour * (light * texelFetch(uShaded, at, 0).a), 0.0);
}
