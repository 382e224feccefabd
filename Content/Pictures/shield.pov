// A shield; KIND 0 blue, 1 violet, 2 green, 3 gold
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 0; #end
#declare Glows = array[4] { CYAN, VIOLET, GREEN, GOLD };  #declare Paints = array[4] { NAVY * 1.5, srgb <.32, .18, .60>, srgb <.12, .42, .20>, srgb <.62, .42, .10> };
Icon(1.25)
#declare Outline = array[8] { <0, 0, -1.1>, <-.6, 0, -.62>, <-.88, 0, 0>, <-.9, 0, .78>, <0, 0, 1.02>, <.9, 0, .78>, <.88, 0, 0>, <.6, 0, -.62> };
#declare Lit = array[8];  #declare Core = array[8];
#declare I = 0; #while (I < 8) #declare Lit[I] = Outline[I] * .72; #declare Core[I] = Outline[I] * .62; #declare I = I + 1; #end
union {
  object { Plate(Outline, 8, -.25, .1, .1) texture { Steel } } object { Plate(Lit, 8, .1, .16, 0) texture { Lamp(Glows[KIND] * .8) } } object { Plate(Core, 8, .1, .28, .09) texture { Paint(Paints[KIND]) } }
  object { Slab(<-.07, .28, -.42>, <.07, .34, .5>, .02, .02) texture { Hull } } object { Slab(<-.34, .28, .1>, <.34, .34, .24>, .02, .02) texture { Hull } }
  rotate x * -90 rotate y * -16 transform FACING }
