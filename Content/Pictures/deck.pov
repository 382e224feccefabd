// A block of a base's ground: three cells each way, and a road on the two sides that point away from the viewer. Blocks lie side by side.
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 0; #end
#declare MARGIN = 4;
Stage(4, 4)
#declare OVER = .015;                             // over the next block's edge, so that nothing shines through
#macro Plates(Low, Mid, High, S, Gloss)
  texture { pigment { function { min(.999, Panels(x + .013 + KIND * 7, y + .371, z + .017, Chance(x + .013 + KIND * 7, y + 7.371, z + .017), .02) * (.66 + .6 * Wear(x * .8 + KIND * 3, y, z * .8)) + .05) }
    color_map { [0 Low] [.055 Low] [.065 Mid] [1 High] } scale S } finish { diffuse .75 specular .3 roughness .05 reflection { 0, Gloss } } }
#end
#declare Ground = Plates(srgb <.055, .085, .13>, srgb <.095, .14, .20>, srgb <.16, .22, .30>, .5, .06)
#declare Inner = Plates(srgb <.05, .075, .115>, srgb <.08, .12, .175>, srgb <.13, .185, .26>, .75, .06)
#declare Lane = Plates(srgb <.08, .12, .17>, srgb <.15, .20, .265>, srgb <.21, .275, .36>, .5, .08)
box { <-OVER, -.002, -OVER>, <4 + OVER, 0, 4 + OVER> texture { Ground } }
object { Slab(<.14, -.001, .14>, <2.86, .003, 2.86>, .3, 0) texture { Inner } }
// The roads and their crossing, with dashes in the middle and lamps at the sides
#declare Dash = texture { pigment { WARM * .5 } finish { emission .05 diffuse .45 } }
box { <3.08, -.001, -OVER>, <3.92, .006, 4 + OVER> texture { Lane } }
box { <-OVER, -.001, 3.08>, <4 + OVER, .0065, 3.92> texture { Lane } }
#declare I = 0; #while (I < 6)
  box { <.12 + I * .5, 0, 3.48>, <.36 + I * .5, .012, 3.52> texture { Dash } } box { <3.48, 0, .12 + I * .5>, <3.52, .012, .36 + I * .5> texture { Dash } }
  #declare I = I + 1; #end
#declare I = 0; #while (I < 2) #declare J = 0; #while (J < 2)
  box { <.62 + I * 1.7, 0, 3.05 + J * .87>, <.74 + I * 1.7, .03, 3.09 + J * .87 - J * .04> texture { Lamp(CYAN) } } box { <3.05 + J * .87, 0, .62 + I * 1.7>, <3.09 + J * .87 - J * .04, .03, .74 + I * 1.7> texture { Lamp(CYAN) } }
  #declare J = J + 1; #end #declare I = I + 1; #end
// What tells blocks apart, all of it flat: buildings stand on it
#if (KIND = 1)
  difference { Slab(<.3, 0, .3>, <2.7, .016, 2.7>, .3, 0) Slab(<.34, -1, .34>, <2.66, 1, 2.66>, .28, 0) texture { pigment { ICE * .09 } finish { Matte } } }
#end
#if (KIND = 2)
  #declare I = 0; #while (I < 5) object { Slab(<.62 + I * .36, 0, 1.0>, <.86 + I * .36, .02, 2.0>, .03, .006) texture { Dark } } #declare I = I + 1; #end
  Stripes(<.5, .012, .74>, <2.5, .014, .86>)
#end
#if (KIND = 3)                                    // where shuttles land
  #macro Ring(Inside, Outside, Colour) difference { cylinder { <1.5, 0, 1.5>, <1.5, .012, 1.5>, Outside } cylinder { <1.5, -1, 1.5>, <1.5, 1, 1.5>, Inside } texture { pigment { Colour } finish { Matte } } } #end
  Ring(.84, .94, WARM * .5) Ring(.36, .42, ICE * .3)
  #declare I = 0; #while (I < 8) sphere { <1.5, .02, 1.5> + vrotate(x * 1.05, y * (45 * I + 22)), .022 texture { Lamp(CYAN) } } #declare I = I + 1; #end
#end
