attribute vec4 a_position;
uniform mediump mat4 u_matrix;
varying mediump vec4 v_position;

void main()
{
    gl_Position = a_position * u_matrix;
    v_position = a_position;
}
