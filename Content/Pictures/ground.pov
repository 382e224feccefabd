// The platform under a base of 20 x 20 cells, in half size
#include "kit.inc"
#include "parts.inc"
#declare MARGIN = 110;
Stage(20, 20)
#macro Plates(Low, Mid, High, S, Gloss)
  texture { pigment { function { min(.999, Panels(x + .013, y + .371, z + .017, Chance(x + .013, y + 7.371, z + .017), .014) * (.62 + .7 * Wear(x * .6, y, z * .6)) + .05) }
    color_map { [0 Low] [.055 Low] [.065 Mid] [1 High] } scale S } finish { diffuse .75 specular .25 roughness .05 reflection { 0, Gloss } } }
#end
#declare Ground = Plates(srgb <.05, .075, .115>, srgb <.075, .11, .165>, srgb <.125, .175, .245>, 1, .06)
#declare Lane = Plates(srgb <.08, .11, .16>, srgb <.135, .18, .245>, srgb <.19, .25, .33>, .5, .08)
object { Slab(<0, -.9, 0>, <20, 0, 20>, 1.9, .08) texture { Ground } }
object { Slab(<.8, -2.2, .8>, <19.2, -.9, 19.2>, 1.9, 0) texture { Steel } }
#declare I = 0; #while (I < 17)                   // buttresses and lamps on the two sides that are seen
  object { Slab(<1.8 + I, -1.0, -.16>, <2.12 + I, -.1, .3>, .05, .04) texture { Steel } } object { Slab(<19.7, -1.0, 1.8 + I>, <20.16, -.1, 2.12 + I>, .05, .04) texture { Steel } }
  #if (I < 16) box { <2.3 + I, -.5, -.02>, <2.62 + I, -.4, .1> texture { Lamp(WARM) } } box { <19.9, -.5, 2.3 + I>, <20.02, -.4, 2.62 + I> texture { Lamp(WARM) } }
  #if (I < 14) box { <2.7 + I, -1.8, .76>, <3.2 + I, -1.71, 1.0> texture { Lamp(CYAN) } } box { <19.0, -1.8, 2.7 + I>, <19.24, -1.71, 3.2 + I> texture { Lamp(CYAN) } } #end #end
  #declare I = I + 1; #end
#declare P = array[8] { <2.0, .01, .22>, <18.0, .01, .22>, <19.78, .01, 2.0>, <19.78, .01, 18.0>, <18.0, .01, 19.78>, <2.0, .01, 19.78>, <.22, .01, 18.0>, <.22, .01, 2.0> };
#declare I = 0; #while (I < 8) cylinder { P[I], P[mod(I + 1, 8)], .026 texture { Lamp(CYAN) } } #declare I = I + 1; #end
// Roads of one cell between the first buildings, with running lights
#macro Road(L, H) object { Slab(L, H, .0, 0) texture { Lane } } #end
#declare Dash = texture { pigment { WARM * .5 } finish { emission .05 diffuse .5 } }
#declare K = 0; #while (K < 2)
  #declare A = 7.08 + 4 * K;
  Road(<.9, 0, A>, <19.1, .034 + K * .001, A + .84>) Road(<A, 0, .9>, <A + .84, .036 + K * .001, 19.1>)
  #declare I = 0; #while (I < 35) box { <1.1 + I * .5, .03, A + .4>, <1.3 + I * .5, .042, A + .44> texture { Dash } } box { <A + .4, .03, 1.1 + I * .5>, <A + .44, .042, 1.3 + I * .5> texture { Dash } } #declare I = I + 1; #end
  #declare I = 0; #while (I < 9) #declare J = 0; #while (J < 2)
    box { <1.2 + I * 2, .03, A + .03 + J * .74>, <1.29 + I * 2, .055, A + .07 + J * .74> texture { Lamp(CYAN) } } box { <A + .03 + J * .74, .03, 1.2 + I * 2>, <A + .07 + J * .74, .055, 1.29 + I * 2> texture { Lamp(CYAN) } }
    #declare J = J + 1; #end #declare I = I + 1; #end
  Stripes(<A, .03, .9>, <A + .84, .04, 1.12>) Stripes(<18.88, .03, A>, <19.1, .04, A + .84>)
  #declare K = K + 1; #end
Pad(<3.0, 0, 17.0>, 1.4) Pad(<17.0, 0, 3.0>, 1.2) Pad(<17.1, 0, 17.0>, .9)
Clutter(<1.2, 0, 1.1>, <6.5, 0, 1.3>, 14, 4) Clutter(<18.7, 0, 12.4>, <18.9, 0, 18>, 14, 14) Clutter(<1.0, 0, 2.2>, <1.2, 0, 6.5>, 12, 24) Clutter(<12.4, 0, 18.7>, <15.5, 0, 18.9>, 10, 34)
Number("A7", <12.5, 0, 1.5>, .5) Number("B2", <2.2, 0, 1.6>, .5) Number("C4", <15.2, 0, 12.5>, .5)
