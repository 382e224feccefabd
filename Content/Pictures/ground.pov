// The platform under a base of 20 x 20 cells, in half size. What stands on it stands beside the cells: a rampart in front, masts and piers with ships behind.
#include "kit.inc"
#include "parts.inc"
#declare MARGIN = 260;
Stage(20, 20)
#macro Plates(Low, Mid, High, S, Gloss)
  texture { pigment { function { min(.999, Panels(x + .013, y + .371, z + .017, Chance(x + .013, y + 7.371, z + .017), .014) * (.62 + .7 * Wear(x * .6, y, z * .6)) + .05) }
    color_map { [0 Low] [.055 Low] [.065 Mid] [1 High] } scale S } finish { diffuse .75 specular .25 roughness .05 reflection { 0, Gloss } } }
#end
#declare Ground = Plates(srgb <.05, .075, .115>, srgb <.075, .11, .165>, srgb <.125, .175, .245>, 1, .06)
#declare Lane = Plates(srgb <.08, .11, .16>, srgb <.135, .18, .245>, srgb <.19, .25, .33>, .5, .08)
// Its corners: the cells, 1.5 more in front of them and a little behind
#declare LX = -.6;  #declare LZ = -1.5;  #declare HX = 21.5;  #declare HZ = 20.6;
object { Slab(<LX, -.9, LZ>, <HX, 0, HZ>, 1.9, .08) texture { Ground } }
object { Slab(<LX + .8, -2.2, LZ + .8>, <HX - .8, -.9, HZ - .8>, 1.9, 0) texture { Steel } }
object { Slab(<LX + 2.4, -3.3, LZ + 2.4>, <HX - 2.4, -2.2, HZ - 2.4>, 1.9, 0) texture { Dark } }
#declare I = 0; #while (I < 19)                   // buttresses and lamps on the two sides that are seen
  object { Slab(<LX + 1.9 + I, -1.0, LZ - .16>, <LX + 2.22 + I, -.1, LZ + .3>, .05, .04) texture { Steel } } object { Slab(<HX - .3, -1.0, LZ + 1.9 + I>, <HX + .16, -.1, LZ + 2.22 + I>, .05, .04) texture { Steel } }
  #if (I < 18) box { <LX + 2.4 + I, -.5, LZ - .02>, <LX + 2.72 + I, -.4, LZ + .1> texture { Lamp(WARM) } } box { <HX - .1, -.5, LZ + 2.4 + I>, <HX + .02, -.4, LZ + 2.72 + I> texture { Lamp(WARM) } }
  #if (I < 17) box { <LX + 2.8 + I, -1.8, LZ + .76>, <LX + 3.3 + I, -1.71, LZ + 1.0> texture { Lamp(CYAN) } } box { <HX - 1.0, -1.8, LZ + 2.8 + I>, <HX - .76, -1.71, LZ + 3.3 + I> texture { Lamp(CYAN) } } #end #end
  #declare I = I + 1; #end
// The rampart: blocks with a lamp on each, open where the roads end
#macro Block(M, Along)                            // one cell of it around its foot
  union {
    object { Slab(<-.42, 0, -.36>, <.42, .1, .36>, .1, .02) texture { Steel } }
    object { Slab(<-.5, .1, -.11>, <.5, .34, .11>, 0, .03) texture { Hull } } box { <-.5, .2, -.118>, <.5, .235, .118> texture { Lamp(CYAN) } }
    object { Slab(<-.27, .1, -.27>, <.27, .46, .27>, .1, .05) texture { Hull } } object { Slab(<-.18, .46, -.18>, <.18, .55, .18>, .07, .03) texture { Paint(NAVY) } }
    object { Drum(<0, .55, 0>, .08, .04, 8, 0) texture { Lamp(CYAN) } }
    #if (Along) rotate y * 90 #end translate M }
#end
#declare I = 0; #while (I < 18)
  #if (I != 5 & I != 6 & I != 9 & I != 10) Block(<I + 1.8, 0, LZ + .62>, 0) #end
  #if (I != 6 & I != 7 & I != 10 & I != 11) Block(<HX - .62, 0, I + .8>, 1) #end
  #declare I = I + 1; #end
// Masts with lamps behind the cells, and two piers with ships
#macro Mast(M, H) union { object { Drum(M, .14, .12, 8, .02) texture { Steel } } object { Lattice(M, .07, .035, H, 6, .012) texture { Steel } }
    object { Slab(M + <-.16, H, -.16>, M + <.16, H + .07, .16>, .04, .02) texture { Hull } } box { M + <-.11, H - .015, -.11>, M + <.11, H, .11> texture { Lamp(WARM) } } sphere { M + y * (H + .1), .03 texture { Lamp(RED) } } } #end
#declare I = 0; #while (I < 5) Mast(<-.3, 0, 2.6 + I * 3.9>, 1.5) Mast(<2.4 + I * 3.9, 0, 20.3>, 1.5) #declare I = I + 1; #end
#macro Pier(M, Long, Turn)                        // out into space
  union {
    object { Slab(<-.45, -.5, 0>, <.45, -.06, Long>, .12, .04) texture { Steel } } object { Slab(<-.3, -.06, .1>, <.3, -.03, Long - .2>, .05, 0) texture { Lane } }
    #local J = 0; #while (J < Long * 2) box { <-.4, -.06, .15 + J * .5>, <-.33, -.02, .3 + J * .5> texture { Lamp(CYAN) } } box { <.33, -.06, .15 + J * .5>, <.4, -.02, .3 + J * .5> texture { Lamp(CYAN) } } #local J = J + 1; #end
    object { Slab(<-1.0, -.4, Long * .45>, <1.0, -.12, Long * .55>, .05, .04) texture { Hull } } object { Slab(<-.32, -.06, Long - .5>, <.32, .5, Long - .05>, .08, .04) texture { Hull } }
    Windows(<-.25, .3, Long - .505>, <.25, .3, Long - .505>, 4, .07)
    rotate y * Turn translate M }
#end
Pier(<15.0, 0, 20.5>, 3.4, 0) Ship(<13.5, -.35, 22.2>, 1.25, 180, texture { Paint(NAVY) }) Ship(<16.5, -.35, 22.4>, 1.25, 180, texture { Paint(RED) })
Pier(<-.5, 0, 5.4>, 3.2, -90) Ship(<-2.1, -.35, 6.9>, 1.2, 90, texture { Paint(NAVY) }) Ship(<-2.0, -.35, 3.9>, 1.2, 90, texture { Paint(GOLD) })
#declare P = array[8] { <2.0, .01, .22>, <18.0, .01, .22>, <19.78, .01, 2.0>, <19.78, .01, 18.0>, <18.0, .01, 19.78>, <2.0, .01, 19.78>, <.22, .01, 18.0>, <.22, .01, 2.0> };
#declare I = 0; #while (I < 8) cylinder { P[I], P[mod(I + 1, 8)], .026 texture { Lamp(CYAN) } } #declare I = I + 1; #end
// Roads of one cell between the first buildings, with running lights
#macro Road(L, H) object { Slab(L, H, .0, 0) texture { Lane } } #end
#declare Dash = texture { pigment { WARM * .5 } finish { emission .05 diffuse .5 } }
#declare K = 0; #while (K < 2)
  #declare A = 7.08 + 4 * K;
  Road(<.9, 0, A>, <HX - .2, .034 + K * .001, A + .84>) Road(<A, 0, LZ + .2>, <A + .84, .036 + K * .001, 19.1>)
  #declare I = 0; #while (I < 39) box { <1.1 + I * .5, .03, A + .4>, <1.3 + I * .5, .042, A + .44> texture { Dash } } box { <A + .4, .03, 18.7 - I * .5>, <A + .44, .042, 18.9 - I * .5> texture { Dash } } #declare I = I + 1; #end
  #declare I = 0; #while (I < 9) #declare J = 0; #while (J < 2)
    box { <1.2 + I * 2, .03, A + .03 + J * .74>, <1.29 + I * 2, .055, A + .07 + J * .74> texture { Lamp(CYAN) } } box { <A + .03 + J * .74, .03, 1.2 + I * 2>, <A + .07 + J * .74, .055, 1.29 + I * 2> texture { Lamp(CYAN) } }
    #declare J = J + 1; #end #declare I = I + 1; #end
  Stripes(<A, .03, LZ + .2>, <A + .84, .04, LZ + .5>) Stripes(<HX - .5, .03, A>, <HX - .2, .04, A + .84>)
  #declare K = K + 1; #end
Pad(<3.0, 0, 17.0>, 1.4) Pad(<17.0, 0, 3.0>, 1.2) Pad(<17.1, 0, 17.0>, .9)
Clutter(<1.2, 0, 1.1>, <6.5, 0, 1.3>, 14, 4) Clutter(<18.7, 0, 12.4>, <18.9, 0, 18>, 14, 14) Clutter(<1.0, 0, 2.2>, <1.2, 0, 6.5>, 12, 24) Clutter(<12.4, 0, 18.7>, <15.5, 0, 18.9>, 10, 34)
Number("A7", <12.5, 0, 1.5>, .5) Number("B2", <2.2, 0, 1.6>, .5) Number("C4", <15.2, 0, 12.5>, .5)
