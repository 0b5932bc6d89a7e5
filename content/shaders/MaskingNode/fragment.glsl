uniform lowp sampler2D u_maskTexture;
varying lowp vec4 v_color;
varying mediump vec2 v_texCoord;

void main()
{
    gl_FragColor = v_color * texture2D(PICTURE, v_texCoord) * texture2D(u_maskTexture, v_texCoord).a;
}
