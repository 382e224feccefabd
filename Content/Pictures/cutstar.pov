// A star for a battle that was won, cut like a stone. KIND 1: the place of one that is missing
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 0; #end
Icon(1.16)
#declare STONES = array[2] { srgb <.42, .86, 1>, srgb <.10, .17, .26> };
#declare RIMS = array[2] { srgb <.86, .97, 1>, srgb <.20, .29, .40> };
#macro Point(N, Size, High) <sin(radians(36 * N)), 0, cos(radians(36 * N))> * Size * (mod(N, 2) = 0 ? 1 : .5) + y * High #end
#macro Cut(Size, Low, High) mesh { #for (N, 0, 9) triangle { y * High, Point(N, Size, Low), Point(N + 1, Size, Low) } #end } #end
#macro Wall(Size, Inner, Low, High) mesh { #for (N, 0, 9)
  triangle { Point(N, Size, Low), Point(N + 1, Size, Low), Point(N, Inner, High) } triangle { Point(N + 1, Size, Low), Point(N + 1, Inner, High), Point(N, Inner, High) } #end } #end
union {
  object { Wall(1.1, .94, -.04, .16) texture { pigment { RIMS[KIND] } finish { Sheen } } }
  object { Wall(.94, .80, .16, .06) texture { pigment { STONES[KIND] * .5 } finish { Sheen } } }
  object { Cut(.80, .06, .42) texture { pigment { STONES[KIND] } finish { Sheen emission .03 * (1 - KIND) } } }
  rotate x * -90 transform FACING }
