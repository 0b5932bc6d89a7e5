uniform lowp vec4 u_gradiColor1;
uniform lowp vec4 u_gradiColor2;
uniform lowp sampler2D u_texture1;
uniform lowp sampler2D u_texture2;
uniform lowp vec4 u_useTex;
// Texture coordinates, place in the gradient, and how far the fringe has faded.
varying mediump vec4 v_style;

void main()
{
    lowp vec4 first = u_gradiColor1 * u_useTex.y + texture2D(u_texture1, v_style.xy) * u_useTex.x;
    lowp vec4 second = u_gradiColor2 * u_useTex.w + texture2D(u_texture2, v_style.xy) * u_useTex.z;
    lowp vec4 colour = mix(first, second, clamp(v_style.z, 0.0, 1.0));
    gl_FragColor = vec4(colour.rgb * colour.a, colour.a) * (1.0 - v_style.w);
}
