// A can of paint and a stroke of it; COLOUR 0 red, 1 blue, 2 green, 3 gold
#include "kit.inc"
#include "parts.inc"
#ifndef (COLOUR) #declare COLOUR = 0; #end
#declare Tones = array[4] { srgb <.85, .10, .08>, srgb <.10, .36, .90>, srgb <.16, .68, .20>, srgb <1, .66, .12> };
#declare C = texture { pigment { Tones[COLOUR] } finish { diffuse .75 specular .9 roughness .01 reflection { .03, .2 } } }
Icon(1.42)
union {
  difference { cylinder { -y * .8, y * .45, .68 } cylinder { -y * .6, y, .62 } texture { Hull } }
  cylinder { -y * .5, y * .3, .625 texture { C } } torus { .66, .045 translate y * .45 texture { Edge } } torus { .69, .03 translate -y * .76 texture { Steel } }
  difference { cylinder { -y * .55, y * .15, .69 } cylinder { -y, y, .675 } texture { C } }
  difference { torus { .7, .022 rotate x * 90 } plane { y, 0 } scale <1, 1.1, 1> rotate x * 0 translate y * .3 texture { Chrome } }
  sphere { <0, 0, 0>, .2 scale <.9, 1.6, .3> translate <-.2, .1, -.66> texture { C } }      // it runs over
  sphere { <0, 0, 0>, .13 scale <.9, 2.4, .35> translate <.12, .1, -.69> texture { C } }
  rotate y * 38 translate AWAY * .2 + y * .1 }
sphere { 0, 1 scale <.75, .05, .42> rotate y * -45 translate -AWAY * .85 - y * .72 + RIGHT * .15 texture { C } }
