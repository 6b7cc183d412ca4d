// What every shader of a scene knows. SceneRenderer.cpp fills it once for each picture.
layout(std140) uniform Scene {
    mat4 uView;          // world to picture
    mat4 uShadow;        // world to shadow map, 0 to 1
    mat4 uFromPicture;   // back from the picture
    vec4 uEye;           // w: seconds
    vec4 uRight, uUp;    // of the picture, in the world
    vec4 uKeyDirection, uKey, uSky, uGround, uRim;
    vec4 uFogNear, uFogDeep, uFogReach;
    vec4 uFogMore;       // x how fast it thickens downwards, yz where it closes above; w: the number of lamps
    vec4 uPool;
    vec4 uLamps[8];      // place, reach
    vec4 uLampColours[8];
};
