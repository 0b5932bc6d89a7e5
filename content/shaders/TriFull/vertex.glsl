attribute vec4 a_position;
attribute vec4 a_style;
varying mediump vec4 v_style;

// Meshes are stored with y down.
void main()
{
    gl_Position = PLACED(vec4(a_position.x, -a_position.y, 0.0, 1.0));
    v_style = a_style;
}
