attribute vec4 a_position;
uniform mat4 u_projection;
uniform mat4 u_matrix[20];

void main()
{
    gl_Position = PLACED(a_position);
}
