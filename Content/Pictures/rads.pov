// Radium: a lit cylinder between two caps
#include "kit.inc"
#include "parts.inc"
#declare ACCENT = srgb <.35, 1, .12>;
Icon(1.2)
union {
  object { Drum(-y * 1.0, .62, .36, 12, .06) texture { Hull } } object { Drum(y * .62, .62, .34, 12, .06) texture { Hull } } object { Drum(y * .96, .3, .16, 8, .04) texture { Dark } }
  cylinder { -y * .7, y * .7, .44 texture { pigment { aoi color_map { [.5 srgb <.10, .55, .05>] [.75 srgb <.35, 1, .12>] [1 srgb <.8, 1, .5>] } } finish { emission .34 diffuse 0 } } }
  #declare I = 0; #while (I < 4) object { Slab(<.46, -.7, -.07>, <.6, .7, .07>, .02, .02) rotate y * (90 * I + 20) texture { Steel } } #declare I = I + 1; #end
  rotate z * -14 rotate y * -45 }
