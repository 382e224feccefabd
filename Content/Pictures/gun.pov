// A gun that fires slugs; KIND 0 one barrel, 1 two, 2 six that turn, 3 a long one
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 0; #end
#declare Paints = array[4] { srgb <.34, .38, .22>, srgb <.62, .44, .10>, srgb <.46, .14, .10>, srgb <.16, .30, .44> };
#declare PAINT = Paints[KIND];  #declare ACCENT = GOLD;
#declare Brass = texture { pigment { srgb <.93, .66, .28> } finish { diffuse .6 specular .8 roughness .02 reflection { .05, .25 } metallic } }
Icon(1.5)
#macro Muzzle(X, Y, L, R) union { cylinder { <X, Y, .2>, <X, Y, -L>, R texture { Chrome } } cylinder { <X, Y, .1>, <X, Y, -L * .38>, R * 1.45 texture { Steel } }
  object { Drum(<0, 0, 0>, R * 1.75, .26, 8, .03) rotate x * -90 translate <X, Y, -L + .2> texture { Dark } } cylinder { <X, Y, -L - .07>, <X, Y, -L - .02>, R * .9 texture { Black() } }
  #local J = 0; #while (J < 3) torus { R * 1.5, R * .2 rotate x * 90 translate <X, Y, -L * (.45 + .12 * J)> texture { Edge } } #local J = J + 1; #end } #end
union {
  object { Slab(<-.55, -.42, 0>, <.55, .34, 1.15>, .12, .06) texture { Paint(PAINT) } } object { Slab(<-.38, .34, .15>, <.38, .54, .95>, .1, .05) texture { Steel } } object { Slab(<-.64, -.2, .35>, <.64, .16, .95>, .05, .05) texture { Steel } }
  object { Drum(<0, -.74, .55>, .5, .32, 12, .04) texture { Dark } } box { <-.2, .53, .3>, <.2, .56, .36> texture { Lamp(ACCENT) } }
  #declare I = 0; #while (I < 9) cylinder { <.58 + .05 * I, .12 - .011 * I * I, .42>, <.58 + .05 * I, .12 - .011 * I * I, .82>, .05 texture { Brass } } #declare I = I + 1; #end     // the belt
  #switch (KIND)
    #case (0) Muzzle(0, -.02, 1.15, .15) #break
    #case (1) Muzzle(-.27, -.02, 1.2, .12) Muzzle(.27, -.02, 1.2, .12) #break
    #case (2) union { #declare I = 0; #while (I < 6) cylinder { <.2, 0, .2>, <.2, 0, -1.3>, .075 rotate z * 60 * I texture { Chrome } } #declare I = I + 1; #end object { Drum(<0, 0, 0>, .34, .16, 12, .03) rotate x * -90 translate -z * .5 texture { Steel } } object { Drum(<0, 0, 0>, .34, .16, 12, .03) rotate x * -90 translate -z * 1.15 texture { Paint(GOLD) } } } #break
    #else Muzzle(0, -.02, 1.75, .13) object { Slab(<-.12, .54, 0>, <.12, .74, .6>, .04, .03) texture { Dark } }
  #end
  translate z * .1 rotate y * -102 translate <0, .12, 0> }
