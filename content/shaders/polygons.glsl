// A vertex of an animation is x and y in twentieths of a pixel, its depth, and the number of its matrix. Depths are
// stored without a sign and read with one. The factor spreads them over the whole range of the projection: without it
// neighbours fall together in a depth buffer of 16 bits.
#define DEPTH(vertex) (253.0 * ((vertex).z < 0.0 ? (vertex).z + 65536.0 : (vertex).z))
#define MOVED(vertex) (u_matrix[int((vertex).w)] * vec4((vertex).xy, 0.0, 1.0)).xy
#define PLACED(vertex) (u_projection * vec4(MOVED(vertex), DEPTH(vertex), 1.0))
