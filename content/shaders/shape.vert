// A figure without its looks: for shadows, depth and outlines.
layout(location = 0) in vec3 aPlace;
layout(location = 3) in vec4 aSurface;
uniform vec4 uJoints[84];
uniform mat4 uTo;
out float vHeight;

void main() {
    int joint = (int(aSurface.x * 255.0 + 0.5) + gl_InstanceID) * 3;
    vec4 own = vec4(aPlace, 1.0);
    vec4 place = vec4(dot(uJoints[joint], own), dot(uJoints[joint + 1], own), dot(uJoints[joint + 2], own), 1.0);
    vHeight = place.y;
    gl_Position = uTo * place;
}
