// What the engine gives to its programs, under names of our own. No other shader names it.
#define PLACED(position) (pelio_modelViewProjection * (position))
#define PICTURE pelio_texture

// Animations are drawn larger than they are shown; the mean of four places smooths their edges.
#define SMOOTHED(at, by) (0.25 * (CORNER(at, by, 1.0, 1.0) + CORNER(at, by, -1.0, -1.0) + \
                                  CORNER(at, by, 1.0, -1.0) + CORNER(at, by, -1.0, 1.0)))
#define CORNER(at, by, x, y) texture2D(PICTURE, (at) + (by) * vec2(x, y))
