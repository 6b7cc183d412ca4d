// Takes the kept picture of what stands still, with its depth. SHADOWED: and lays the shadows of what moves over it.
uniform sampler2D uLit;
uniform highp sampler2D uDepth;   // the usual precision is too low for it
uniform ivec2 uFrom;
#ifdef SHADOWED
uniform sampler2D uShaded;
uniform sampler2DShadow uMovingShadows;
uniform mat4 uToMap;   // from a pixel and its depth to the shadow map
#endif
out vec4 oColour;

void main() {
    ivec2 at = ivec2(gl_FragCoord.xy) + uFrom;
    float depth = texelFetch(uDepth, at, 0).r;
    oColour = texelFetch(uLit, at, 0);
#ifdef SHADOWED
    vec4 place = uToMap * vec4(gl_FragCoord.xy, depth, 1.0);
    vec3 map = place.xyz / place.w;
    map.z -= 0.002;
    const float kWide = 0.0011;
    float light = texture(uMovingShadows, map + vec3(-kWide, -kWide * 0.4, 0.0)) +
                  texture(uMovingShadows, map + vec3(kWide * 0.4, -kWide, 0.0)) +
                  texture(uMovingShadows, map + vec3(kWide, kWide * 0.4, 0.0)) +
                  texture(uMovingShadows, map + vec3(-kWide * 0.4, kWide, 0.0));
    oColour.rgb = mix(texelFetch(uShaded, at, 0).rgb, oColour.rgb, light * 0.25);
#else
    gl_FragDepth = depth;
#endif
}
