// An old machine of strangers: a split stone with light inside
#include "kit.inc"
#include "parts.inc"
#ifndef (LOOK) #declare LOOK = 0; #end
#declare ACCENT = srgb <.20, 1, .75>;
Icon(1.72)
#declare Stone = texture { pigment { granite scale 1.2 color_map { [0 srgb <.10, .12, .15>] [.5 srgb <.24, .28, .32>] [1 srgb <.44, .50, .54>] } } normal { granite .25 scale .3 } finish { diffuse .75 specular .4 roughness .04 } }
#declare Side = array[6] { <.08, 0, -.34>, <.10, 0, .34>, <.42, 0, .42>, <.62, 0, .12>, <.60, 0, -.2>, <.40, 0, -.42> };
#declare I = 0; #while (I < 2)
  union { object { Plate(Side, 6, -1.3, 1.15, .12) texture { Stone } } #declare J = 0; #while (J < 6) box { <.30 + .05 * mod(J, 2), -1.0 + J * .34, -.46>, <.42 + .06 * mod(J * 3, 4), -.94 + J * .34, -.2> texture { Lamp(ACCENT) } } #declare J = J + 1; #end rotate y * 180 * I rotate z * (I ? 5 : -5) rotate y * -45 translate y * .1 * I }
  #declare I = I + 1; #end
sphere { y * .1, .26 texture { Lamp(ACCENT) } } cylinder { -y * 1.2, y * 1.2, .05 texture { Lamp(ACCENT) } } Wash(y * .1, ACCENT, .6, .5)
torus { 1.02, .03 rotate <14, 0, 20> texture { Lamp(ACCENT) } } torus { 1.14, .05 rotate <-18, 0, -10> texture { Chrome } }
