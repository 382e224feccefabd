// Time: a glass with sand of light; KIND 0 blue, 1 violet, 2 gold, 3 green
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 0; #end
#declare Tones = array[4] { CYAN, srgb <.66, .36, 1>, GOLD, srgb <.25, .95, .38> };  #declare ACCENT = Tones[KIND];
#declare Lids = array[4] { NAVY, srgb <.34, .16, .60>, srgb <.66, .36, .06>, srgb <.08, .42, .20> };
Icon(1.32)
#declare Sand = texture { Lamp(ACCENT) }
union {
  object { Drum(-y * 1.08, .74, .2, 8, .06) texture { Hull } } object { Drum(y * .88, .74, .2, 8, .06) texture { Hull } } object { Drum(y * 1.08, .4, .08, 8, .03) texture { Paint(Lids[KIND]) } }
  #declare I = 0; #while (I < 4) cylinder { <.6, -.9, 0>, <.6, .9, 0>, .055 rotate y * (90 * I + 22) texture { Chrome } } #declare I = I + 1; #end
  sphere { 0, .5 scale <1, .86, 1> translate y * .46 pigment { srgbt <.7, .9, 1, .82> } finish { diffuse .2 specular 1 roughness .005 reflection { .04, .35 } } no_shadow }
  sphere { 0, .5 scale <1, .86, 1> translate -y * .46 pigment { srgbt <.7, .9, 1, .82> } finish { diffuse .2 specular 1 roughness .005 reflection { .04, .35 } } no_shadow }
  cone { y * .05, .02, y * .5, .38 texture { Sand } } cone { -y * .86, .40, -y * .45, .02 texture { Sand } } cylinder { -y * .6, y * .1, .022 texture { Sand } }
  rotate z * -12 rotate y * -45 }
