// The platform under a base of 20 x 20 cells, in half size. `deck.pov` covers the cells; what stands here stands beside them: a rampart in front, masts and piers with
// ships behind.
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
// Its corners: the cells, 1.5 more in front of them and 1 behind
#declare LX = -1;  #declare LZ = -1.5;  #declare HX = 21.5;  #declare HZ = 21;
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
#declare I = 1; #while (I < 19)
  #if (mod(I, 4) != 3) Block(<I + .5, 0, LZ + .62>, 0) Block(<HX - .62, 0, I + .5>, 1) #end
  #declare I = I + 1; #end
// Masts with lamps behind the cells, and two piers with ships
#macro Mast(M, H) union { object { Drum(M, .14, .12, 8, .02) texture { Steel } } object { Lattice(M, .07, .035, H, 6, .012) texture { Steel } }
    object { Slab(M + <-.16, H, -.16>, M + <.16, H + .07, .16>, .04, .02) texture { Hull } } box { M + <-.11, H - .015, -.11>, M + <.11, H, .11> texture { Lamp(WARM) } } sphere { M + y * (H + .1), .03 texture { Lamp(RED) } } } #end
#declare I = 0; #while (I < 5) Mast(<-.6, 0, 1.5 + I * 4>, 1.5) Mast(<1.5 + I * 4, 0, 20.6>, 1.5) #declare I = I + 1; #end
#macro Pier(M, Long, Turn)                        // out into space
  union {
    object { Slab(<-.45, -.5, 0>, <.45, -.06, Long>, .12, .04) texture { Steel } } object { Slab(<-.3, -.06, .1>, <.3, -.03, Long - .2>, .05, 0) texture { Lane } }
    #local J = 0; #while (J < Long * 2) box { <-.4, -.06, .15 + J * .5>, <-.33, -.02, .3 + J * .5> texture { Lamp(CYAN) } } box { <.33, -.06, .15 + J * .5>, <.4, -.02, .3 + J * .5> texture { Lamp(CYAN) } } #local J = J + 1; #end
    object { Slab(<-1.0, -.4, Long * .45>, <1.0, -.12, Long * .55>, .05, .04) texture { Hull } } object { Slab(<-.32, -.06, Long - .5>, <.32, .5, Long - .05>, .08, .04) texture { Hull } }
    Windows(<-.25, .3, Long - .505>, <.25, .3, Long - .505>, 4, .07)
    rotate y * Turn translate M }
#end
Pier(<15.0, 0, 20.9>, 3.0, 0) Ship(<13.5, -.35, 22.4>, 1.25, 180, texture { Paint(NAVY) }) Ship(<16.5, -.35, 22.6>, 1.25, 180, texture { Paint(RED) })
Pier(<-.9, 0, 9.5>, 2.8, -90) Ship(<-2.4, -.35, 11.0>, 1.2, 90, texture { Paint(NAVY) }) Ship(<-2.3, -.35, 8.0>, 1.2, 90, texture { Paint(GOLD) })
#declare P = array[8] { <.2, .01, -.22>, <19.8, .01, -.22>, <20.22, .01, .2>, <20.22, .01, 19.8>, <19.8, .01, 20.22>, <.2, .01, 20.22>, <-.22, .01, 19.8>, <-.22, .01, .2> };
#declare I = 0; #while (I < 8) cylinder { P[I], P[mod(I + 1, 8)], .026 texture { Lamp(CYAN) } } #declare I = I + 1; #end
// Where the roads of the blocks end
#declare I = 0; #while (I < 5)
  #declare A = 3.08 + 4 * I;
  object { Slab(<A, 0, LZ + .2>, <A + .84, .01, 0>, 0, 0) texture { Lane } } object { Slab(<20, 0, A>, <HX - .2, .01, A + .84>, 0, 0) texture { Lane } }
  Stripes(<A, 0, LZ + .2>, <A + .84, .012, LZ + .5>) Stripes(<HX - .5, 0, A>, <HX - .2, .012, A + .84>)
  #declare I = I + 1; #end
