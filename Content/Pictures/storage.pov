// Storage: tanks in a row, crates, a crane
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#declare ACCENT = GOLD;  #declare PAINT = srgb <.62, .34, .08>;
Stage(3, 3)
Deck(3, 3)
#declare Body = union {
  object { Slab(<.22, .17, 1.0>, <2.0, .34, 2.8>, .2, .03) texture { Steel } }
  #declare I = 0; #while (I < 4)
    union { #declare M = <.66 + .86 * mod(I, 2), .34, 1.48 + .84 * int(I / 2)>;
      Tank(M, .38, (LEVEL > 1 ? 1.75 : 1.3), Hull) torus { .385, .03 translate M + y * .62 texture { Paint(PAINT) } } #if (LEVEL > 1) torus { .385, .03 translate M + y * 1.3 texture { Paint(PAINT) } } #end
      box { M + <-.04, .1, -.41>, M + <.04, .55, -.36> texture { Lamp(ACCENT) } } }
    #declare I = I + 1; #end
  union {
    #declare P = array[4] { <.66, .45, 1.1>, <.66, .45, .7>, <2.3, .45, .7>, <2.3, .45, 1.6> }; Pipe(P, 4, .06)
    object { Slab(<2.2, .17, 1.5>, <2.8, .85, 2.75>, .08, .04) texture { Paint(PAINT) } } Windows(<2.81, .5, 1.6>, <2.81, .5, 2.65>, 7, .09) Clutter(<2.3, .85, 1.6>, <2.7, .85, 2.6>, 5, 9)
  }
  union {
    #declare I = 0; #while (I < (LEVEL > 1 ? 6 : 4)) object { Slab(<0, 0, 0>, <.26, .22, .26>, .02, .02) #if (mod(I, 2)) texture { Paint(WARM) } #else texture { Hull } #end translate <.35 + .3 * mod(I, 3), .17 + .22 * int(I / 3), .28> } #declare I = I + 1; #end
    Crane(<2.45, .17, .5>, 1.0, .8, 50)
  }
  #if (LEVEL > 1) Antenna(<2.6, .85, 2.6>, .7) Strip(<2.81, .72, 1.6>, <2.81, .72, 2.65>, .02) #end
}
Number("12", <1.45, .17, .28>, .28)
Building(Body, 3, 3, 1.7)
