// The letters of a label over their soft shade. The light comes from shadeDir, so the shade falls the other way.
// Colours arrive as bytes. The shade's alpha only says whether it is drawn at all.
varying PELIO_HIGH vec2 v_texCoord;
uniform vec2 texSize;
uniform float r_shade;
uniform vec2 shadeDir;
uniform vec4 shadeColor;
uniform vec4 fontColor;

void main()
{
    vec2 reach = r_shade / texSize;
    // The rows of the texture run downwards.
    vec2 caster = v_texCoord + vec2(shadeDir.x, -shadeDir.y) * reach;
    float cover = 0.0;
    for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y)
            cover += texture2D(pelio_texture, caster + vec2(x, y) * reach).a / 9.0;

    vec4 shade = vec4(shadeColor.rgb / 255.0, 1.0) * cover * min(shadeColor.a, 1.0);
    vec4 letter = vec4(fontColor.rgb / 255.0, 1.0) * texture2D(pelio_texture, v_texCoord).a * (fontColor.a / 255.0);
    gl_FragColor = letter + shade * (1.0 - letter.a);
}
