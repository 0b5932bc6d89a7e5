attribute vec4 a_position;
attribute vec4 a_color;
uniform mat4 u_projection;
uniform mat4 u_matrix[20];
varying lowp vec4 v_color;

void main()
{
    gl_Position = PLACED(a_position);
    v_color = a_color;
}
