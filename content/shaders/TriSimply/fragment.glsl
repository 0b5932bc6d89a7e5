// Multiplied by its alpha already.
uniform lowp vec4 u_gradiColor;
uniform lowp sampler2D u_texture;
uniform lowp vec2 u_useTex;
varying mediump vec4 v_style;

void main()
{
    lowp vec4 picture = texture2D(u_texture, v_style.xy);
    lowp vec4 colour = u_gradiColor * u_useTex.y + vec4(picture.rgb * picture.a, picture.a) * u_useTex.x;
    gl_FragColor = colour * (1.0 - v_style.w);
}
