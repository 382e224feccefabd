// A gold coin
#include "kit.inc"
#include "parts.inc"
Icon(1.25)
#declare Gold = texture { pigment { srgb <1, .66, .20> } finish { diffuse .65 specular .7 roughness .025 reflection { .05, .25 } metallic } }
#declare Edge = texture { pigment { srgb <1, .86, .50> } finish { Sheen } }
#declare Mark = array[4] { <0, 0, -.5>, <-.36, 0, 0>, <0, 0, .5>, <.36, 0, 0> };
union {
  difference { object { Drum(-y * .14, 1.02, .3, 48, .06) } cylinder { y * .08, y, .8 } texture { Gold } }
  object { Plate(Mark, 4, 0, .2, .09) texture { Gold } }
  rotate x * -90 rotate y * -22 transform FACING }
