// A crate of parts
#include "kit.inc"
#include "parts.inc"
#declare ACCENT = GOLD;
Icon(1.38)
object { Slab(<-.66, -.68, -.66>, <.66, .56, .66>, .02, .02) texture { Paint(PAINT) } }
#declare I = 0; #while (I < 4)
  union {
    object { Slab(<-.78, -.78, -.78>, <-.5, .66, -.5>, .08, .05) texture { Hull } }
    object { Slab(<-.6, .42, -.76>, <.6, .66, -.54>, .0, .05) texture { Hull } } object { Slab(<-.6, -.78, -.76>, <.6, -.56, -.54>, .0, .05) texture { Hull } }
    object { Slab(<-.2, -.2, -.74>, <.2, .25, -.6>, .03, .04) texture { Paint(GOLD) } } box { <-.1, -.04, -.76>, <.1, .08, -.7> texture { Lamp(ACCENT) } }
    rotate y * 90 * I }
  #declare I = I + 1; #end
object { Slab(<-.3, .5, -.3>, <.3, .64, .3>, .1, .05) texture { Paint(GOLD) } }
