// Rockets in their pod; KIND 0 red, 1 blue, 2 green
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 0; #end
#declare Tips = array[3] { RED, srgb <.2, .45, 1>, srgb <.25, .75, .2> };
#declare ACCENT = Tips[KIND];
Icon(1.45)
#declare Rocket = union {
  cylinder { 0, -z * 1.0, .17 texture { pigment { srgb <.86, .90, .95> } finish { Sheen } } } intersection { sphere { <.35, 0, 0>, .52 } sphere { <-.35, 0, 0>, .52 } sphere { <0, .35, 0>, .52 } sphere { <0, -.35, 0>, .52 } plane { z, 0 } scale <1, 1, 1.25> translate -z * 1.0 texture { pigment { ACCENT * .8 } finish { Sheen } } }
  cylinder { -z * .86, -z * .92, .178 texture { Dark } } }
union {
  difference { object { Slab(<-.72, -.5, -.5>, <.72, .5, .95>, .12, .08) } #declare I = 0; #while (I < 6) cylinder { <-.44 + .44 * mod(I, 3), -.22 + .44 * int(I / 3), -.8>, <-.44 + .44 * mod(I, 3), -.22 + .44 * int(I / 3), .5>, .19 } #declare I = I + 1; #end texture { Hull } }
  #declare I = 0; #while (I < 6) object { Rocket translate <-.44 + .44 * mod(I, 3), -.22 + .44 * int(I / 3), (I = 1 | I = 3 ? -.25 : .12)> } #declare I = I + 1; #end
  object { Slab(<-.5, .5, -.2>, <.5, .64, .7>, .08, .05) texture { Paint(ACCENT * .5) } } object { Slab(<-.82, -.3, 0>, <.82, .3, .6>, .05, .05) texture { Steel } } box { <-.4, -.02, -.52>, <.4, .02, -.495> texture { Lamp(ACCENT) } }
  rotate x * -8 rotate y * 24 rotate y * -40 translate <.1, 0, .1> }
