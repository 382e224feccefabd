// A crown, for those who are honoured
#include "kit.inc"
#include "parts.inc"
#declare Gold = texture { pigment { srgb <1, .66, .20> } finish { diffuse .65 specular .7 roughness .025 reflection { .05, .25 } metallic } }
Icon(1.25)
#declare Point = array[5] { <-.30, 0, -.5>, <-.36, 0, .25>, <0, 0, .95>, <.36, 0, .25>, <.30, 0, -.5> };
#declare I = 0; #while (I < 7)
  union { object { Plate(Point, 5, -.04, .06, .04) rotate x * -90 texture { Gold } } sphere { <0, .98, 0>, .11 texture { Lamp(CYAN) } } object { Drum(<0, 0, 0>, .11, .1, 6, .04) rotate x * -90 translate <0, -.08, -.05> texture { Paint(srgb <.75, .08, .14>) } } translate <0, -.1, -.78> rotate x * -8 rotate y * (360 / 7 * I + 10) }
  #declare I = I + 1; #end
difference { cylinder { -y * .75, -y * .45, .88 } cylinder { -y, y, .74 } texture { Gold } } cylinder { -y * .7, -y * .3, .75 texture { Paint(srgb <.40, .06, .10>) } }
