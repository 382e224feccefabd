// Ore mine: a drill over a rock
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#declare ACCENT = GOLD;  #declare PAINT = srgb <.66, .36, .10>;
Stage(3, 3)
Deck(3, 3)
#declare Body = union {
  union {                                         // the rock and the drill over it
    Rock(<1.3, .25, 1.75>, 1.08, 4, 30)
    Crystal(<1.9, .5, 1.25>, 1.1, 2)
    Crystal(<1.0, .5, 1.0>, .8, 5)
  }
  union {
    object { Lattice(<1.3, .17, 1.75>, .72, .2, 1.7, 4, .026) texture { Paint(GOLD) } }
    object { Slab(<1.02, 1.8, 1.47>, <1.58, 2.08, 2.03>, .12, .04) texture { Hull } }
    cylinder { <1.3, .6, 1.75>, <1.3, 1.9, 1.75>, .07 texture { Chrome } }
    Windows(<1.1, 1.94, 1.46>, <1.5, 1.94, 1.46>, 4, .06)
  }
  union {                                         // belt and store
    object { Slab(<2.1, .17, 1.5>, <2.75, .6, 2.7>, .12, .035) texture { Steel } }
    Windows(<2.76, .44, 1.65>, <2.76, .44, 2.55>, 7, .06)
    Clutter(<2.3, .6, 1.7>, <2.6, .6, 2.5>, 6, 4)
    Tank(<2.5, .17, .6>, .2, .6, Hull)
    #declare P = array[3] { <2.5, .35, .7>, <2.5, .35, 1.2>, <2.5, .35, 1.6> };
    Pipe(P, 3, .045)
  }
  #if (LEVEL > 1)                                 // a smelter on the drill, a crane, chimneys, more ore
    union {
      object { Drum(<1.3, 2.08, 1.75>, .34, .4, 8, .04) texture { Paint(PAINT) } }
      object { Drum(<1.3, 2.2, 1.75>, .35, .07, 8, 0) texture { Lamp(ACCENT) } }
      object { Drum(<1.3, 2.48, 1.75>, .2, .12, 8, .03) texture { Hull } }
      Antenna(<1.3, 2.6, 1.75>, .5)
    }
    union {
      object { Slab(<2.2, .6, 1.95>, <2.68, 1.25, 2.6>, .1, .035) texture { Hull } }
      Strip(<2.69, 1.05, 2.07>, <2.69, 1.05, 2.48>, .02)
      Strip(<2.32, 1.05, 1.94>, <2.56, 1.05, 1.94>, .02)
      Tank(<2.33, 1.25, 2.15>, .1, .6, Steel)
      Tank(<2.33, 1.25, 2.42>, .1, .6, Steel)
    }
    Crane(<.5, .17, .55>, .95, .7, -75)
    Crystal(<1.5, .75, 1.1>, 1.2, 3)
    Pad(<1.1, .17, .45>, .26)
  #end
}
Stripes(<.5, .17, .75>, <2.0, .17, .84>)
Number("12", <1.6, .17, .27>, .3)
Building(Body, 3, 3, 1.9)
