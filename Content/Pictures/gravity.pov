// A gravity gun: a dark ball between magnets
#include "kit.inc"
#include "parts.inc"
#declare ACCENT = VIOLET;  #declare PAINT = srgb <.28, .16, .50>;
Icon(1.35)
object { Drum(-y * 1.0, .9, .3, 8, .06) texture { Steel } } object { Drum(-y * .7, .66, .12, 8, .04) texture { Paint(PAINT) } } object { Drum(-y * .58, .5, .04, 24, 0) texture { Lamp(ACCENT) } }
#declare I = 0; #while (I < 4)
  union { object { Slab(<.62, -.75, -.15>, <.9, .2, .15>, .06, .05) texture { Hull } } object { Slab(<.5, .12, -.12>, <.84, .62, .12>, .05, .05) texture { Paint(PAINT) } } box { <.89, -.5, -.05>, <.915, .05, .05> texture { Lamp(ACCENT) } } rotate y * (90 * I + 20) }
  #declare I = I + 1; #end
sphere { y * .18, .38 texture { pigment { aoi color_map { [.5 srgb <.85, .6, 1>] [.6 srgb <.35, .10, .75>] [.8 rgb .01] [1 rgb 0] } } finish { emission .5 diffuse 0 specular .8 roughness .01 } } }
torus { .5, .02 rotate <24, 0, 12> translate y * .18 texture { Lamp(ACCENT) } } torus { .56, .012 rotate <-30, 0, -20> translate y * .18 texture { Lamp(srgb <.8, .6, 1>) } }
