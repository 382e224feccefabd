// A tear in space; LOOK 0 blue, 1 violet, 2 red, 3 gold, 4 pink, 5 green, 6 orange, 7 white
#include "space.inc"
View(1.2)
#declare Glows = array[8] { srgb <.15, .60, 1>, srgb <.52, .20, 1>, srgb <1, .12, .08>, srgb <1, .62, .10>, srgb <1, .22, .62>, srgb <.20, .95, .40>, srgb <1, .36, .06>, srgb <.70, .85, 1> };
#declare Puff = function { pattern { bozo scale .5 warp { turbulence .7 octaves 7 lambda 2.1 omega .6 } } }
#declare Bent = function { x * cos(y * .9 + .5) * 1 + .22 * sin(y * 3.2 + LOOK) + .13 * (Puff(x, y * 1.2, LOOK) - .5) }       // how far from the tear
#declare Open = function { .25 * pow(max(0, 1 - pow(y / .92, 2)), 1.25) }
#declare Off = function { (abs(Bent(x, y, 0)) - Open(x, y, 0)) * (1 + 1.2 * max(0, abs(y) - .5)) }                         // below 0 inside
#declare Heat = function { Clamp(.95 * exp(-pow(Off(x, y, 0) * 26, 2)) * Clamp((.98 - abs(y)) * 9) + select(Off(x, y, 0), .16 + .5 * exp(Off(x, y, 0) * 14), .66 * exp(-Off(x, y, 0) * 4.6) * (.3 + 1.1 * Puff(x * 1.6, y * 1.6, LOOK + 3))) * Clamp((1.05 - abs(y)) * 2.2) * Clamp((1.15 - sqrt(x * x + y * y)) * 3)) }
#declare Hole = function { Clamp(-Off(x, y, 0) * 20) }
disc { z * .1, z, 1.18 pigment { function { Hole(x, y, z) } color_map { [0 rgbt <0, 0, 0, 1>] [1 Glows[LOOK] * .03 transmit .02] } } finish { emission .2 diffuse 0 } }
disc { 0, z, 1.18 pigment { function { min(.999, Heat(x, y, z)) } color_map { [0 Glows[LOOK] * .4 transmit 1] [.25 Glows[LOOK] * .8 transmit .62] [.6 Glows[LOOK] transmit .08] [.85 Glows[LOOK] * .5 + <.45, .45, .45>] [1 rgb 1] } } finish { emission .42 diffuse 0 } }
disc { -z * .1, z, 1.18 pigment { function { min(.999, Hole(x, y, 0) * pow(Clamp(1 - Spots(x * 7, y * 7, 3) * 9), 2)) } color_map { [0 rgbt 1] [1 rgb 1] } } finish { emission .6 diffuse 0 } }
