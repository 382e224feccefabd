// An engine with its flame
#include "kit.inc"
#include "parts.inc"
Icon(1.25)
union {                                       // its flame to the lower left
  object { Drum(0, .52, .75, 12, .12) rotate x * 90 translate z * .15 texture { Hull } }
  difference { cone { z * .2, .36, -z * .55, .66 } cone { z * .1, .26, -z * .56, .6 } texture { Chrome } }
  torus { .65, .05 rotate x * 90 translate -z * .55 texture { Edge } } torus { .55, .06 rotate x * 90 translate z * .2 texture { Paint(GOLD) } }
  #declare I = 0; #while (I < 6) object { Slab(<.42, -.09, .25>, <.68, .09, .8>, .03, .05) texture { Paint(NAVY * 1.3) } rotate z * 60 * I } #declare I = I + 1; #end
  cone { -z * .3, .5, -z * 1.5, .06 texture { pigment { gradient z color_map { [0 rgbt <.02, .16, 1, .6>] [.6 rgbt <.04, .38, 1, .1>] [1 rgb <.5, .9, 1>] } scale 1.25 translate -z * 1.5 } finish { emission .5 diffuse 0 } } no_shadow }
  translate z * .25 }
