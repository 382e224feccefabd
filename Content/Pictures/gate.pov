// A gate between sectors; LOOK 0 blue, 1 red, 2 violet, 3 gold, 4 green
#include "kit.inc"
#include "parts.inc"
#ifndef (LOOK) #declare LOOK = 0; #end
#declare Glows = array[5] { CYAN, RED, VIOLET, GOLD, GREEN };  #declare ACCENT = Glows[LOOK];
#declare Paints = array[5] { NAVY, srgb <.52, .12, .11>, srgb <.30, .16, .52>, srgb <.62, .40, .08>, srgb <.14, .40, .20> };  #declare PAINT = Paints[LOOK];
Stage(3, 3)
#declare Swirl = function { .5 + .5 * sin(3 * atan2(y, x) + 8 * sqrt(x * x + y * y)) }
#declare Haze = function { pattern { bozo warp { turbulence .6 octaves 5 } } }
union {
  torus { 1.27, .16 rotate x * 90 texture { Steel } }
  #declare I = 0; #while (I < 16)
    union {
      object { Slab(<-.22, 1.1, -.2>, <.22, 1.45, .2>, .04, .05) #if (mod(I, 4) = 0) texture { Paint(PAINT) } #else texture { Hull } #end }
      #if (mod(I, 4) = 0) object { Slab(<-.16, 1.43, -.16>, <.16, 1.74, .16>, .06, .06) texture { Hull } } box { <-.05, 1.5, -.17>, <.05, 1.66, .17> texture { Lamp(ACCENT) } } #end
      box { <-.15, 1.25, -.21>, <.15, 1.3, .21> texture { Lamp(ACCENT) } } rotate z * 22.5 * I }
    #declare I = I + 1; #end
  torus { 1.08, .025 rotate x * 90 translate -z * .1 texture { Lamp(ACCENT) } }
  disc { 0, z, 1.1 no_shadow pigment { function { max(0, min(.99, (.7 * Swirl(x, y, z) * (.4 + Haze(x * 3, y * 3, z)) + .35 * Haze(x * 2, y * 2, 4)) * (1.25 - sqrt(x * x + y * y)))) } color_map { [0 ACCENT * .10 transmit .25] [.35 ACCENT * .45 transmit .1] [.65 ACCENT] [1 rgb 1] } } finish { emission .42 diffuse 0 } }
  rotate x * 22 rotate y * -28 translate <1.5, 1.15, 1.5> }
