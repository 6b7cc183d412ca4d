in float vHeight;
uniform float uTop;   // what lies above has dissolved
out vec4 oColour;
void main() {
#ifdef DISSOLVING
    if (vHeight > uTop) discard;
#endif
    oColour = vec4(1.0);
}
