precision mediump float;

uniform lowp vec4 u_color;
varying vec4 v_position;

void main()
{
    float far = length(v_position.xy);
    float fromLamp = abs(v_position.x - 0.25);
    gl_FragColor = u_color * (1.0 - (far - fromLamp) * 30.0) * max(1.0 - far, 0.0);
}
