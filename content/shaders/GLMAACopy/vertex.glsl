attribute vec4 a_position;
varying mediump vec2 v_texCoord;

// The position is in clip space. The first row of the picture stays the first.
void main()
{
    gl_Position = a_position;
    v_texCoord = a_position.xy * 0.5 + 0.5;
}
