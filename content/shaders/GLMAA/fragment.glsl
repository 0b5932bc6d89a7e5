uniform mediump vec2 u_blurSize;
varying lowp vec4 v_color;
varying mediump vec2 v_texCoord;

void main()
{
    gl_FragColor = v_color * SMOOTHED(v_texCoord, u_blurSize);
}
