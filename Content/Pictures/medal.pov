// A medal with a star
#include "kit.inc"
#include "parts.inc"
Icon(1.25)
#declare Kite = array[4] { <0, 0, 0>, <-.2, 0, .28>, <0, 0, .78>, <.2, 0, .28> };
union {
  object { Drum(-y * .1, 1.0, .26, 10, .08) texture { Paint(NAVY) } } difference { object { Drum(y * .1, .98, .12, 10, .05) } cylinder { -y, y, .78 } texture { Hull } }
  #declare I = 0; #while (I < 5) object { Plate(Kite, 4, .12, .34, .1) rotate y * 72 * I texture { pigment { srgb <.85, .93, 1> } finish { Sheen } } } #declare I = I + 1; #end
  object { Drum(y * .3, .14, .1, 10, .03) texture { Lamp(CYAN) } }
  rotate x * -90 rotate y * -22 transform FACING }
