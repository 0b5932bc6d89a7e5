attribute vec4 a_position;
uniform mediump mat4 u_matrix;
varying mediump vec4 v_position;

const float cutSize = 0.4;
const float heightScale = 0.8;

// The quad becomes a cone: its right side moves to 0.25 and is half as high.
void main()
{
    float cut = max(0.0, sign(a_position.x));
    float height = a_position.y * heightScale - cutSize * sign(a_position.y) * cut;
    v_position = vec4(min(0.25, a_position.x), height, 0.0, 1.0);
    gl_Position = v_position * u_matrix;
}
