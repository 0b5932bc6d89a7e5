uniform mediump vec2 u_blurSize;
varying mediump vec2 v_texCoord;

void main()
{
    gl_FragColor = SMOOTHED(v_texCoord, u_blurSize);
}
