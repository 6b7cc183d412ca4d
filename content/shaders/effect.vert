#include "scene.glsl"
layout(location = 0) in vec3 aPlace;
layout(location = 1) in vec2 aCorner;
layout(location = 2) in float aShape;
layout(location = 3) in vec4 aColour;
layout(location = 4) in vec3 aCore;
layout(location = 5) in float aNumber;
out vec2 vAt;
flat out vec2 vForm;   // shape and number
flat out vec4 vColour;
flat out vec3 vCore;
void main() {
    vAt = aCorner;
    vForm = vec2(aShape, aNumber);
    vColour = aColour;
    vCore = aCore;
    gl_Position = uView * vec4(aPlace, 1.0);
}
