// Three shells
#include "kit.inc"
#include "parts.inc"
Icon(1.25)
#declare Brass = texture { pigment { srgb <.93, .66, .28> } finish { diffuse .6 specular .8 roughness .02 reflection { .05, .25 } metallic } }
#declare Shell = union {
  cylinder { 0, y * 1.05, .27 texture { Brass } } cylinder { 0, y * .07, .31 texture { Brass } } cylinder { y * .92, y * .99, .285 texture { Dark } }
  intersection { sphere { <.55, 0, 0>, .82 } sphere { <-.55, 0, 0>, .82 } sphere { <0, 0, .55>, .82 } sphere { <0, 0, -.55>, .82 } plane { -y, 0 } scale <1, 1.05, 1> translate y * 1.05 texture { pigment { RED * .8 } finish { Sheen } } }
}
union { object { Shell translate -RIGHT * .72 } object { Shell translate RIGHT * .72 } object { Shell translate -AWAY * .5 } scale 1.12 translate <-.0, -.85, .0> + AWAY * .05 }
