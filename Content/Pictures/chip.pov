// A chip with lit paths
#include "kit.inc"
#include "parts.inc"
#declare ACCENT = VIOLET;
Icon(1.25)
object { Slab(<-.82, -.2, -.82>, <.82, .0, .82>, .18, .05) texture { Paint(PAINT) } }
#declare I = 0; #while (I < 4)
  union { #declare J = 0; #while (J < 4) box { <-.56 + J * .32, -.17, -1.05>, <-.42 + J * .32, -.07, -.8> } #declare J = J + 1; #end texture { pigment { srgb <.95, .72, .35> } finish { Sheen } } rotate y * 90 * I }
  union { box { <-.03, -.01, -.78>, <.03, .012, -.4> } box { <.3, -.01, -.7>, <.35, .012, -.4> } box { <-.35, -.01, -.7>, <-.3, .012, -.4> } texture { Lamp(ACCENT) } rotate y * 90 * I }
  #declare I = I + 1; #end
object { Slab(<-.46, 0, -.46>, <.46, .2, .46>, .1, .06) texture { Hull } }
object { Slab(<-.28, .2, -.28>, <.28, .26, .28>, .08, .0) texture { Lamp(ACCENT) } }
