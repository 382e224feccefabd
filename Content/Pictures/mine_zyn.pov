// Zynthium filter: crystals grow between four arms
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#declare ACCENT = srgb <.12, .50, 1>;  #declare PAINT = srgb <.10, .22, .52>;
Stage(3, 3)
Deck(3, 3)
#declare M = <1.3, 0, 1.7>;
#declare Body = union {
  union {                                         // the basin
    object { Drum(M + y * .17, 1.05, .26, 10, .04) texture { Steel } }
    difference { object { Drum(M + y * .43, .95, .2, 10, .05) } cylinder { M, M + y * 2, .72 } texture { Hull } }
    cylinder { M + y * .3, M + y * .47, .74 texture { Lamp(ACCENT * .55) } }
  }
  Crystal(M + <0, .36, -.05>, 2.9, 3)
  Crystal(M + <.34, .36, -.36>, 1.7, 6)
  #if (LEVEL > 1) Crystal(M + <-.34, .36, .2>, 2.2, 1) #end
  Wash(M + <.5, 1.3, -.9>, ACCENT, .5, .7)
  #declare I = 0; #while (I < 4)                  // arms bring the dust to them
    union {
      object { Slab(<.78, .43, -.13>, <1.02, 1.15, .13>, .05, .045) texture { Hull } } object { Slab(<.70, 1.1, -.10>, <.96, 1.62, .10>, .04, .04) texture { Paint(PAINT) } } cone { <.74, 1.5, 0>, .08, <.5, 1.4, 0>, .03 texture { Chrome } } sphere { <.5, 1.4, 0>, .06 texture { Lamp(CYAN) } }
      box { <1.015, .55, -.05>, <1.035, 1.02, .05> texture { Lamp(ACCENT) } } rotate y * 90 * I translate M }
    #declare I = I + 1; #end
  #if (LEVEL > 1) difference { torus { .84, .07 } object { Slab(<0, -1, -2>, <2, 1, 0>, 0, 0) rotate y * 0 } translate M + y * 1.72 texture { Chrome } } #end
  union {                                         // filters, a house
    #declare I = 0; #while (I < 3) union { #declare J = 0; #while (J < 5) object { Drum(<0, .17 + J * .13, 0>, .17, .09, 12, .02) texture { #if (mod(J, 2)) Hull #else Paint(PAINT) #end } } #declare J = J + 1; #end cylinder { 0, y * .9, .07 texture { Chrome } } translate <.45 + I * .45, 0, .42> } #declare I = I + 1; #end
    object { Slab(<2.4, .17, 1.4>, <2.82, .75, 2.6>, .08, .04) texture { Steel } } Windows(<2.83, .5, 1.5>, <2.83, .5, 2.5>, 6, .08) Clutter(<2.48, .75, 1.5>, <2.72, .75, 2.5>, 5, 2)
    #declare P = array[4] { <1.35, .3, .42>, <2.55, .3, .42>, <2.55, .3, .9>, <2.55, .3, 1.5> }; Pipe(P, 4, .05)
  }
  #if (LEVEL > 1)
    Tank(<2.55, .17, .8>, .2, .85, Hull) Antenna(<2.6, .75, 2.45>, .7)
    object { Slab(<2.45, .75, 1.5>, <2.78, 1.2, 2.1>, .06, .035) texture { Hull } } Strip(<2.79, 1.0, 1.58>, <2.79, 1.0, 2.02>, .02)
  #end
}
Building(Body, 3, 3, 1.7)
