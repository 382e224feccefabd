// Bridge: the command tower of a base
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
Stage(4, 4)
Deck(4, 4)
#declare M = <1.6, 0, 2.4>;                       // the tower's foot
#declare HEAD = (LEVEL = 1 ? 1.9 : (LEVEL = 2 ? 2.3 : 2.7));      // where its glazed head begins
#declare Body = union {
  union {                                       // a broad foot with lit halls, a terrace, two painted porches
  object { Slab(<.4, .17, .95>, <3.05, .66, 3.6>, .4, .035) texture { Steel } }
  Ribs(<.85, .17, .95>, <2.6, .17, .95>, 5, .44)
  Ribs(<3.05, .17, 1.4>, <3.05, .17, 3.15>, 5, .44)
  Windows(<.9, .48, .94>, <2.6, .48, .94>, 15, .07)
  Windows(<3.06, .48, 1.4>, <3.06, .48, 3.1>, 15, .07)
  object { Slab(<.55, .66, 1.1>, <2.9, 1.02, 3.45>, .45, .04) texture { Hull } }
  object { Slab(<1.15, .66, .92>, <2.3, .96, 1.5>, .08, .03) texture { Paint(PAINT) } }
  object { Slab(<2.5, .66, 1.7>, <3.08, .96, 2.85>, .08, .03) texture { Paint(PAINT) } }
  Strip(<1.22, .83, .91>, <2.23, .83, .91>, .022)
  Strip(<3.09, .83, 1.77>, <3.09, .83, 2.78>, .022)
  Clutter(<2.6, 1.02, 1.7>, <2.7, 1.02, 3.0>, 7, 3)
  Clutter(<1.2, 1.02, 1.4>, <2.5, 1.02, 1.5>, 7, 8)
  }
  union {                                       // eight buttresses around a lit core, the glazed head with its visor, a dome
  object { Drum(M + y * 1.02, .92, .26, 8, .04) texture { Steel } }
  object { Drum(M + y * 1.28, .6, HEAD - 1.28, 8, 0) texture { Steel } }
  #declare I = 0; #while (I < 8)
    union { object { Slab(<.5, 1.28, -.09>, <.8, 1.28 + (HEAD - 1.28) * .42, .09>, .03, .04) texture { Hull } } object { Slab(<.5, 1.28 + (HEAD - 1.28) * .38, -.07>, <.68, HEAD, .07>, .03, .03) texture { Hull } }
      #declare J = 0; #while (J < (HEAD - 1.4) / .22) box { <.54, 1.4 + J * .22, -.07>, <.565, 1.48 + J * .22, .07> texture { Lamp(WARM) } rotate y * 22.5 } #declare J = J + 1; #end
      rotate y * (45 * I + 22.5) translate M }
    #declare I = I + 1; #end
  object { Drum(M + y * HEAD, .84, .14, 8, .04) texture { Steel } }
  WindowRing(M + y * (HEAD + .14), .8, .2, 8, 40)
  object { Drum(M + y * (HEAD + .34), .98, .15, 8, .07) texture { Hull } }
  object { Drum(M + y * (HEAD + .49), .66, .12, 8, .04) texture { Paint(PAINT) } }
  object { Drum(M + y * (HEAD + .61), .42, .05, 16, 0) texture { Lamp(ACCENT) } }
  sphere { 0, .38 scale <1, .7, 1> translate M + y * (HEAD + .65) texture { Hull } }
  object { Slab(<1.05, HEAD + .49, 1.62>, <1.35, HEAD + .59, 1.8>, .03, .02) texture { Dark } }
  Antenna(<1.1, HEAD + .49, 2.75>, .7)
  }
  union {                                       // pad, tanks and pipes in front
  Pad(<3.25, .17, .75>, .5)
  Tank(<.5, .17, .58>, .17, .6, Hull)
  #declare P = array[4] { <1.1, .3, .58>, <1.8, .3, .58>, <1.8, .3, .8>, <1.8, .3, 1> };
  Pipe(P, 4, .04)
  Clutter(<3.35, .17, 1.6>, <3.6, .17, 2.4>, 7, 5)
  }
  #if (LEVEL > 1)                                 // a dish, more tanks, a second antenna
    Dish(<.98, 1.02, 1.62>, .36, 25)
    Antenna(<1.4, HEAD + .49, 3.05>, .5)
    Tank(<.92, .17, .58>, .17, .6, Hull)
    Tank(<3.45, .17, 3.4>, .2, .8, Hull)
  #end
  #if (LEVEL > 2)                                 // two towers with guns of light at the corners, a crown around the dome
    Tank(<3.45, .17, 2.9>, .2, .8, Hull)
    #declare I = 0; #while (I < 2)
      union { object { Drum(<0, 1.02, 0>, .26, .5, 8, .03) texture { Hull } } object { Drum(<0, 1.52, 0>, .2, .1, 8, 0) texture { Lamp(ACCENT) } } object { Drum(<0, 1.62, 0>, .28, .16, 8, .04) texture { Paint(PAINT) } }
        translate #if (I) <2.62, 0, 3.2> #else <2.6, 0, 1.42> #end }
      #declare I = I + 1; #end
    #declare I = 0; #while (I < 8) object { Slab(<.78, HEAD + .4, -.07>, <.94, HEAD + .78, .07>, .03, .03) rotate y * (45 * I + 22.5) translate M texture { Edge } } #declare I = I + 1; #end
  #end
}
Number("01", <2.1, .17, .35>, .36)
Building(Body, 4, 4, 2.6)
