// A supply box, its lid ajar and light inside; KIND is its rarity, 0 to 4
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 1; #end
#declare Tones = array[5] { srgb <.62, .74, .86>, srgb <.25, .9, .4>, srgb <.25, .6, 1>, srgb <.68, .36, 1>, srgb <1, .66, .14> };
#declare Paints = array[5] { srgb <.30, .38, .46>, srgb <.10, .40, .20>, srgb <.10, .28, .58>, srgb <.32, .16, .56>, srgb <.62, .36, .06> };
#declare ACCENT = Tones[KIND];  #declare PAINT = Paints[KIND];
Icon(1.38)
#declare Corner = object { Slab(<-.98, -.82, -.72>, <-.7, .12, -.44>, .08, .05) };
object { Slab(<-.88, -.76, -.62>, <.88, .05, .62>, .04, .03) texture { Paint(PAINT) } }
#declare I = 0; #while (I < 4) object { Corner scale <1 - 2 * mod(I, 2), 1, 1 - 2 * int(I / 2)> texture { Hull } } #declare I = I + 1; #end
object { Slab(<-.84, .05, -.58>, <.84, .12, .58>, .02, 0) texture { Lamp(ACCENT) } }
union {                                         // the lid
  object { Slab(<-.92, 0, -.66>, <.92, .30, .66>, .08, .08) texture { Paint(PAINT) } } object { Slab(<-.98, -.04, -.72>, <-.66, .36, .72>, .08, .06) texture { Hull } } object { Slab(<.66, -.04, -.72>, <.98, .36, .72>, .08, .06) texture { Hull } }
  object { Slab(<-.2, .28, -.3>, <.2, .36, .3>, .1, .03) texture { Hull } } object { Slab(<-.11, .36, -.2>, <.11, .385, .2>, .08, 0) texture { Lamp(ACCENT) } }
  translate -z * .66 * 0 rotate x * -16 translate <0, .34, .10> }
object { Slab(<-.2, -.42, -.72>, <.2, .0, -.58>, .05, .04) texture { Hull } } box { <-.1, -.3, -.74>, <.1, -.16, -.7> texture { Lamp(ACCENT) } }
Wash(<0, .5, -1.0>, ACCENT, .5, .5)
