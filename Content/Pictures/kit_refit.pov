// A refit kit: a case with a spanner
#include "kit.inc"
#include "parts.inc"
#declare ACCENT = GOLD;
Icon(1.5)
object { Slab(<-.9, -.72, -.5>, <.9, .3, .5>, .12, .06) texture { Paint(srgb <.62, .34, .08>) } }
object { Slab(<-.94, -.1, -.54>, <.94, .02, .54>, .12, .02) texture { Steel } }
#declare I = 0; #while (I < 2) object { Slab(<-.6 + .9 * I, -.22, -.58>, <-.3 + .9 * I, .12, -.46>, .04, .03) texture { Hull } } #declare I = I + 1; #end
union { cylinder { <-.35, .3, 0>, <-.35, .52, 0>, .06 } cylinder { <.35, .3, 0>, <.35, .52, 0>, .06 } cylinder { <-.4, .52, 0>, <.4, .52, 0>, .075 } texture { Dark } }
union {                                           // the spanner leans on it
  object { Slab(<-.11, -.06, -.75>, <.11, .06, .6>, .03, .03) } difference { object { Drum(-y * .08, .3, .16, 12, .04) } object { Slab(<-.13, -1, .02>, <.13, 1, 1>, .0, 0) } translate z * .75 } difference { object { Drum(-y * .08, .24, .16, 12, .04) } cylinder { -y, y, .12 } translate -z * .85 }
  texture { Chrome } rotate x * -52 rotate y * 32 translate <.25, .0, -.95> }
box { <-.08, -.45, -.515>, <.08, -.3, -.49> texture { Lamp(ACCENT) } }
