attribute vec4 a_position;
attribute vec4 a_color;
uniform mat4 u_projection;
uniform mat4 u_matrix[20];
uniform float u_textureMatrix[6];
varying lowp vec4 v_color;
varying mediump vec2 v_texCoord;

void main()
{
    gl_Position = PLACED(a_position);
    v_color = a_color;
    // The picture sticks to the shape, so the shape's matrix does not count.
    v_texCoord = vec2(u_textureMatrix[0], u_textureMatrix[1]) * a_position.x +
                 vec2(u_textureMatrix[2], u_textureMatrix[3]) * a_position.y +
                 vec2(u_textureMatrix[4], u_textureMatrix[5]);
}
