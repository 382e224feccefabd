// Storage: tanks in rows, a long store, crates, a crane. It is longer than wide; TURNED, it lies the other way.
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#ifndef (TURNED) #declare TURNED = 0; #end
#declare ACCENT = GOLD;  #declare PAINT = srgb <.62, .34, .08>;
#declare W = (TURNED ? 4.5 : 3);  #declare D = (TURNED ? 3 : 4.5);
Stage(W, D)
Deck(W, D)
#declare Body = union {
  object { Slab(<.22, .17, 1.3>, <2.0, .34, 4.24>, .2, .03) texture { Steel } }
  #declare I = 0; #while (I < 6)
    union { #declare M = <.66 + .86 * mod(I, 2), .34, 1.8 + .94 * int(I / 2)>;
      Tank(M, .38, (LEVEL > 1 ? 1.75 : 1.3), Hull) torus { .385, .03 translate M + y * .62 texture { Paint(PAINT) } } #if (LEVEL > 1) torus { .385, .03 translate M + y * 1.3 texture { Paint(PAINT) } } #end
      box { M + <-.04, .1, -.41>, M + <.04, .55, -.36> texture { Lamp(ACCENT) } } box { M + <.36, .1, -.04>, M + <.41, .55, .04> texture { Lamp(ACCENT) } } }
    #declare I = I + 1; #end
  union {
    #declare P = array[4] { <.66, .45, 1.4>, <.66, .45, .9>, <2.3, .45, .9>, <2.3, .45, 1.8> }; Pipe(P, 4, .06)
    object { Slab(<2.2, .17, 1.7>, <2.8, .85, 4.2>, .08, .04) texture { Paint(PAINT) } }
    Windows(<2.81, .5, 1.8>, <2.81, .5, 4.1>, 12, .09) Windows(<2.27, .5, 4.21>, <2.73, .5, 4.21>, 3, .09) Clutter(<2.3, .85, 1.8>, <2.7, .85, 4.1>, 9, 9)
  }
  union {
    #declare I = 0; #while (I < (LEVEL > 1 ? 6 : 4)) object { Slab(<0, 0, 0>, <.26, .22, .26>, .02, .02) #if (mod(I, 2)) texture { Paint(WARM) } #else texture { Hull } #end translate <.35 + .3 * mod(I, 3), .17 + .22 * int(I / 3), .34> } #declare I = I + 1; #end
    Crane(<2.45, .17, .6>, 1.0, .8, 50)
  }
  #if (LEVEL > 1) Antenna(<2.6, .85, 4.0>, .7) Strip(<2.81, .72, 1.8>, <2.81, .72, 4.1>, .02) Strip(<2.27, .72, 4.21>, <2.73, .72, 4.21>, .02) #end
}
Number("12", <(TURNED ? .75 : 1.45), .17, (TURNED ? .35 : .28)>, .28)
Building(object { Body #if (TURNED) matrix <0, 0, -1, 0, 1, 0, 1, 0, 0, 0, 0, 3> #end }, W, D, 1.7)
