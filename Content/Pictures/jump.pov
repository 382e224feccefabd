// A jump drive: a ring around a fold in space
#include "kit.inc"
#include "parts.inc"
Icon(1.25)
#declare Swirl = function { .5 + .5 * sin(2 * atan2(y, x) + 9 * sqrt(x * x + y * y)) }
union {
  torus { .86, .13 rotate x * 90 texture { Steel } }
  #declare I = 0; #while (I < 8) union { object { Slab(<-.17, .76, -.18>, <.17, 1.06, .18>, .04, .05) #if (mod(I, 2)) texture { Hull } #else texture { Paint(PAINT) } #end } box { <-.1, .86, -.19>, <.1, .91, .19> texture { Lamp(ACCENT) } } rotate z * 45 * I } #declare I = I + 1; #end
  disc { 0, z, .78 no_shadow pigment { function { max(0, min(.999, .3 + Swirl(x, y, z) * .5 + .5 - sqrt(x * x + y * y) * .9)) } color_map { [0 srgb <.01, .05, .2>] [.4 srgb <.04, .25, .6>] [.75 srgb <.35, .8, 1>] [1 rgb 1] } } finish { emission .42 diffuse 0 } }
  object { Slab(<-.5, -1.2, -.3>, <.5, -.95, .3>, .1, .06) texture { Steel } }
  rotate y * -24 transform FACING }
