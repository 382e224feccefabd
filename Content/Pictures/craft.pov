// A flight of small fighters; KIND 0 yellow, 1 red, 2 blue
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 0; #end
#declare Skins = array[3] { GOLD * .95, srgb <.70, .12, .10>, srgb <.12, .36, .70> };
Icon(1.5)
#macro One(M, S)
  Ship(M, S, 38, texture { Paint(Skins[KIND]) })
  union { #local I = -1; #while (I < 2) cone { <.3 * I, .13, .95>, .09, <.3 * I, .13, 1.7>, .01 } #local I = I + 2; #end pigment { gradient z color_map { [0 rgbt <.3, .8, 1, .05>] [1 rgbt <.05, .2, 1, 1>] } scale .85 translate z * .92 } finish { emission .5 diffuse 0 } no_shadow scale S rotate y * 38 translate M }
#end
One(<-.2, .15, -.6>, .82) One(<.45, -.2, .4>, .5) One(<-1.05, .15, .1>, .5)
