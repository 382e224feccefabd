// Stacked plates; KIND 0 iron, 1 steel, 2 gold, 3 violet
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 1; #end
#declare Skins = array[4] { srgb <.42, .36, .33>, HULL, GOLD * .9, srgb <.40, .24, .62> };  #declare Bands = array[4] { srgb <.55, .24, .10>, GOLD, NAVY * 1.5, srgb <.85, .30, .75> };
Icon(1.25)
#declare I = 0; #while (I < 3)
  union {
    object { Drum(0, 1.02, .2, 6, .06) texture { #if (I = 1) Paint(Bands[KIND]) #else Paint(Skins[KIND]) #end } }
    #declare J = 0; #while (J < 6) object { Drum(vrotate(x * .76, y * 60 * (J + .5)) + y * .2, .09, .05, 6, .025) texture { Steel } } #declare J = J + 1; #end
    translate y * (I * .42 - .62) }
  #declare I = I + 1; #end
object { Drum(y * .42, .42, .1, 6, .05) texture { Paint(Bands[KIND]) } }
