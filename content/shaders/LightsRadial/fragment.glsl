precision mediump float;

uniform lowp vec4 u_color;
varying vec4 v_position;

// Full in the middle, gone at the edge.
void main()
{
    gl_FragColor = u_color * (1.0 - length(v_position.xy));
}
