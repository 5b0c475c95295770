R"glsl(
// Fills a whole target from a picture.
uniform vec4 blurStep;      // from one tap of the blur to the next
uniform vec4 blurWeights;   // of the middle tap and the three pairs
uniform vec4 _Glow;      // threshold, strength
uniform vec4 _bwBlend;   // x: 0 unchanged, half grey, 1 white

#ifdef VERTEX
out vec2 at;
void main() {
    at = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
#ifdef UPSIDE_DOWN
    at.y = 1.0 - at.y;
#endif
}
#endif

#ifdef FRAGMENT
uniform highp sampler2D _MainTex;   // with less, a software driver converts every colour
in vec2 at;
out vec4 result;

void main() {
    vec4 c = texture(_MainTex, at);
#ifdef BLUR
    c *= blurWeights.x;
    for (int i = 1; i < 4; ++i) {
        vec2 far = blurStep.xy * (float(i) * 2.0 - 0.5);   // between two pixels: one read for both
        c += (texture(_MainTex, at + far) + texture(_MainTex, at - far)) * blurWeights[i];
    }
#endif
#ifdef GLOW
    c = vec4(max(c.rgb - _Glow.x, 0.0) * _Glow.y, 0.0);
#endif
#ifdef CINEMATIC
    float grey = dot(c.rgb, vec3(0.299, 0.587, 0.114));
    c.rgb = mix(c.rgb, vec3(grey), clamp(_bwBlend.x * 2.0, 0.0, 1.0));
    c.rgb = mix(c.rgb, vec3(1.0), clamp(_bwBlend.x * 2.0 - 1.0, 0.0, 1.0));
#endif
    result = c;
}
#endif
)glsl"
