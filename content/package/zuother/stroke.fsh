// The outline of a label: its letters, grown by r_stroke on every side.
// Colours arrive as bytes. Their alpha only says whether they are drawn at all.
varying PELIO_HIGH vec2 v_texCoord;
uniform vec2 texSize;
uniform float r_stroke;
uniform vec4 strokeColor;

const int RINGS = 4;
const int RAYS = 24;

void main()
{
    float cover = texture2D(pelio_texture, v_texCoord).a;
    for (int ray = 0; ray < RAYS; ++ray) {
        float angle = 6.2831853 * float(ray) / float(RAYS);
        vec2 stride = vec2(cos(angle), sin(angle)) * r_stroke / float(RINGS) / texSize;
        for (int ring = 1; ring <= RINGS; ++ring)
            cover = max(cover, texture2D(pelio_texture, v_texCoord + stride * float(ring)).a);
    }
    gl_FragColor = vec4(strokeColor.rgb / 255.0, 1.0) * cover * min(strokeColor.a, 1.0);
}
