// A dry world with craters; LOOK 0 red, 1 grey, 2 yellow
#include "space.inc"
View(1.25) Sunlight()
#declare Ground = array[3] { color_map { [.2 srgb <.26, .10, .07>] [.42 srgb <.56, .24, .13>] [.58 srgb <.74, .40, .22>] [.8 srgb <.90, .64, .42>] } color_map { [.2 srgb <.14, .14, .16>] [.42 srgb <.32, .31, .33>] [.58 srgb <.50, .48, .47>] [.8 srgb <.76, .74, .72>] } color_map { [.2 srgb <.34, .20, .08>] [.42 srgb <.62, .42, .16>] [.58 srgb <.82, .64, .30>] [.8 srgb <.96, .86, .58>] } };
#declare Bowl = function(d, r) { select(d - r, -.5 * (1 - pow(d / r, 3)), .32 * exp(-pow((d - r) / r * 3.2, 2))) }           // a crater and its rim
#declare Pits = function { Bowl(Spots(x * 1.3, y * 1.3, z * 1.3), .30) + .6 * Bowl(Spots(x * 2.9 + 4, y * 2.9, z * 2.9), .30) + .35 * Bowl(Spots(x * 6.1, y * 6.1 + 7, z * 6.1), .32) }
#declare Height = function { Noise(x * 1.6 + LOOK * 5, y * 1.6, z * 1.6) * .55 + Grain(x * .8, y * .8, z * .8 + LOOK) * .4 + .16 * Pits(x, y, z) }
sphere { 0, 1 texture { pigment { function { Clamp(Height(x, y, z)) } color_map { Ground[LOOK] } } normal { function { Height(x, y, z) } 2.6 } finish { diffuse .85 } } }
#declare Rim = array[3] { srgb <1, .55, .36>, srgb <.6, .7, .85>, srgb <1, .78, .42> };
Air(Rim[LOOK], (LOOK = 1 ? .35 : .9))
