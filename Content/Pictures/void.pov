// Void matter: a dark ball that bends the light around it
#include "kit.inc"
#include "parts.inc"
Icon(1.3)
sphere { 0, .62 texture { pigment { aoi color_map { [.5 srgb <.75, .45, 1>] [.56 srgb <.22, .06, .42>] [.7 rgb .004] [1 rgb 0] } } finish { emission .4 diffuse 0 specular .6 roughness .01 } } }
#declare Haze = function { pattern { bozo warp { turbulence .6 octaves 5 } } }
#declare Disc = function { max(0, min(.999, (1.12 - sqrt(x * x + z * z)) * 2.4)) * max(0, min(1, (sqrt(x * x + z * z) - .66) * 8)) * (.5 + .9 * Haze(sqrt(x * x + z * z) * 7, atan2(z, x) * .8, 3)) }
disc { 0, y, 1.14, .64 pigment { function { min(.999, Disc(x, y, z)) } color_map { [0 rgbt <.2, .0, .6, 1>] [.35 srgbt <.45, .15, 1, .35>] [.7 srgb <.85, .55, 1>] [1 rgb 1] } } finish { emission .45 diffuse 0 } no_shadow rotate x * 16 rotate z * -24 rotate y * -45 }
#declare Luck = seed(4); #declare I = 0; #while (I < 9) Rock(vrotate(<.92 + .16 * rand(Luck), 0, 0>, y * I * 40) * <1, 1, 1> + y * (rand(Luck) * .5 - .25), .07 + .05 * rand(Luck), I + 2, 8) #declare I = I + 1; #end
