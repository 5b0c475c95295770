R"glsl(
// Sprites, interface, text, skeletons, particles and meshes. All colours have their alpha multiplied in.
uniform mat4 toPicture;      // from the vertices' space
uniform vec4 textureMove;    // offset, scale
uniform vec4 _TintColor, _Color, _OverlayColor;
uniform mat4 edgesA, edgesB, edgesC;   // columns: x and y as -1..1 within the rectangle; sharpness of its edges, 1 = outside
uniform mat4 toWorld;
uniform mat4 lightPlaces, lightColors, lightAims;   // a column per light: place and reach, colour, aim and width
uniform vec4 pixelSize;        // as a share of the picture drawn into; z: how much of the backdrop is seen
uniform vec4 ambient, fogColor, fog;   // ambient: the number of lights lies in its alpha; fog: its mode lies in the colour's alpha; start, 1 / length, density

#if defined(_LIT) || defined(_AMBIENT)
float Fog(float distance) {
    float thickness = fog.z * distance;
    if (fogColor.a < 0.5) return 0.0;
    if (fogColor.a < 1.5) return clamp((distance - fog.x) * fog.y, 0.0, 1.0);
    return 1.0 - exp(fogColor.a < 2.5 ? -thickness : -thickness * thickness);
}
#endif

#ifdef VERTEX
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 textureAt;
layout(location = 2) in vec4 vertexColor;
layout(location = 3) in vec2 vertexEffect;
out vec2 at;
out vec4 color;
out vec2 effect;
#ifdef CLIP_A
out vec2 clipA;
#endif
#ifdef CLIP_B
out vec2 clipB;
#endif
#ifdef CLIP_C
out vec2 clipC;
#endif
#ifdef _LIT
out vec4 place;   // in the world, and distance from the camera
#endif
#ifdef _AMBIENT
out float haze;
#endif

void main() {
    vec4 p = vec4(position, 1.0);
    gl_Position = toPicture * p;
    at = textureAt * textureMove.zw + textureMove.xy;
    color = vertexColor * _TintColor * _Color;
    color.rgb *= color.a;
    effect = vertexEffect;
#ifdef CLIP_A
    clipA = (p * edgesA).xy;
#endif
#ifdef CLIP_B
    clipB = (p * edgesB).xy;
#endif
#ifdef CLIP_C
    clipC = (p * edgesC).xy;
#endif
#ifdef _LIT
    place = vec4((toWorld * p).xyz, gl_Position.w);
#endif
#ifdef _AMBIENT   // without lamps: cheap enough for what fills the picture
    color.rgb *= ambient.rgb;
    haze = Fog(gl_Position.w);
#endif
}
#endif

#ifdef FRAGMENT
#ifdef PLAIN
uniform highp sampler2D _MainTex;   // with less, a software driver would convert every colour
#else
uniform sampler2D _MainTex;
#endif
in vec2 at;
in vec4 color;
in vec2 effect;
out vec4 result;
#ifdef CLIP_A
in vec2 clipA;
#endif
#ifdef CLIP_B
in vec2 clipB;
#endif
#ifdef CLIP_C
in vec2 clipC;
#endif

float Clip(vec2 p, mat4 clip) {
    vec2 share = clamp((1.0 - abs(p)) * clip[2].xy, 0.0, 1.0);
    float inside = share.x * share.y;
    return clip[2].z > 0.5 ? 1.0 - inside : inside;
}

#ifdef _AMBIENT
in float haze;
#endif
#ifdef _LIT
in vec4 place;

vec3 Light() {
    vec3 normal = normalize(cross(dFdx(place.xyz), dFdy(place.xyz)));
    vec3 sum = ambient.rgb;
    for (int i = 0; i < int(ambient.a); ++i) {
        vec3 way = lightPlaces[i].xyz - place.xyz;
        float far = length(way) * lightPlaces[i].w;
        float near = clamp(1.0 - far * far, 0.0, 1.0);
        float facing = 0.4 + 0.6 * abs(dot(normal, normalize(way)));
        float aimed = smoothstep(lightAims[i].w, lightAims[i].w + 0.1, dot(normalize(-way), lightAims[i].xyz));
        sum += lightColors[i].rgb * (near * near * facing * (lightAims[i].w < -1.0 ? 1.0 : aimed));
    }
    return sum;
}
#endif

void main() {
#ifdef BACKDROP
    vec4 c = texture(_MainTex, gl_FragCoord.xy * pixelSize.xy) * color * pixelSize.z;
#elif defined(PLAIN)
    vec4 c = texture(_MainTex, at);
#elif defined(_FLAT)   // one colour: it costs a third of a picture
    vec4 c = color;
#elif defined(NEAREST_SIZE)   // of the texture's sizes only one is read: rather the sharper one
    vec4 c = texture(_MainTex, at, -0.4) * color;
#else
    vec4 c = texture(_MainTex, at) * color;
#endif
#ifdef DEPTH
    if (c.a < 0.02) discard;
#endif
#ifdef _LIT
    c.rgb *= Light();
    c.rgb = mix(c.rgb, fogColor.rgb * c.a, Fog(place.w));
#endif
#ifdef _AMBIENT
    c.rgb = mix(c.rgb, fogColor.rgb * c.a, haze);
#endif
#ifndef NO_EFFECT
    c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), effect.x);
    c.rgb = mix(c.rgb, vec3(c.a), clamp(effect.y, 0.0, 1.0));
#endif
#ifdef _COLOR_ADJUST
    c.rgb = mix(c.rgb, _OverlayColor.rgb * c.a, _OverlayColor.a);
#endif
#ifdef CLIP_A
    c *= Clip(clipA, edgesA);
#endif
#ifdef CLIP_B
    c *= Clip(clipB, edgesB);
#endif
#ifdef CLIP_C
    c *= Clip(clipC, edgesC);
#endif
    result = c;
}
#endif
)glsl"
