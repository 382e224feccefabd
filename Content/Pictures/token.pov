// A token with a star; KIND 0 gold, 1 steel, 2 violet
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 0; #end
#declare Metals = array[3] { srgb <1, .66, .20>, srgb <.66, .78, .90>, srgb <.62, .38, 1> };
#declare Metal = texture { pigment { Metals[KIND] } finish { diffuse .65 specular .7 roughness .025 reflection { .05, .25 } metallic } }
#declare Edge = texture { pigment { Metals[KIND] * .5 + <.45, .45, .45> } finish { Sheen } }
#declare Kite = array[4] { <0, 0, 0>, <-.17, 0, .22>, <0, 0, .62>, <.17, 0, .22> };
Icon(1.25)
union {
  difference { object { Drum(-y * .16, 1.05, .34, 6, .08) } object { Drum(y * .06, .8, 1, 6, 0) } texture { Metal } }
  #declare I = 0; #while (I < 5) object { Plate(Kite, 4, .05, .24, .08) rotate y * 72 * I texture { Metal } } #declare I = I + 1; #end
  object { Drum(-y * .12, .92, .1, 6, 0) texture { Paint(NAVY) } }
  rotate x * -90 rotate y * -20 transform FACING }
