// Repair yard: a ship in its cradle below an arch
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#declare ACCENT = GREEN;  #declare PAINT = srgb <.14, .40, .30>;
Stage(4, 4)
Deck(4, 4)
#declare Arch = union {                           // across the yard, its middle at x = 1.93
  #declare I = 0; #while (I < 2) object { Slab(<-.14, .17, -.16>, <.14, 1.67, .16>, .05, .03) translate x * (.62 + 2.63 * I) texture { Hull } } #declare I = I + 1; #end
  object { Slab(<.45, 1.55, -.19>, <3.42, 1.85, .19>, .08, .04) texture { Hull } }
  object { Slab(<1.5, 1.5, -.27>, <2.3, 1.95, .27>, .06, .04) texture { Paint(PAINT) } }
  Strip(<.6, 1.7, -.2>, <1.45, 1.7, -.2>, .022)
  Strip(<2.35, 1.7, -.2>, <3.3, 1.7, -.2>, .022)
}
#declare Body = union {
  object { Slab(<.75, .17, .75>, <3.1, .3, 3.3>, .4, .03) texture { Steel } }
  object { Slab(<.95, .3, .95>, <2.9, .31, 3.1>, .3, 0) texture { Dark } }
  Strip(<1.2, .33, .95>, <2.65, .33, .95>, .02)
  Strip(<2.9, .33, 1.2>, <2.9, .33, 2.85>, .02)
  #declare I = 0; #while (I < 3) object { Slab(<1.3, .31, 1.45 + I * .55>, <2.5, .5, 1.57 + I * .55>, .02, .02) texture { Paint(WARM) } } #declare I = I + 1; #end
  Ship(<1.9, .52, 2.05>, 1.15, 0, texture { Paint(PAINT) })
  object { Arch translate z * 2.75 }
  Crane(<3.45, .17, 1.35>, 1.0, .95, 75)
  object { Slab(<3.2, .17, 3.15>, <3.8, .75, 3.8>, .1, .035) texture { Steel } }
  Windows(<3.81, .55, 3.25>, <3.81, .55, 3.7>, 4, .06)
  Tank(<3.5, .17, .5>, .18, .5, Hull)
  Clutter(<.5, .17, .35>, <1.9, .17, .45>, 7, 12)
  #if (LEVEL > 1)                                 // a second arch, another crane, welding light
    object { Arch translate z * 3.45 }
    #declare I = 0; #while (I < 2) object { Slab(<.5 + 2.63 * I, 1.6, 2.75>, <.74 + 2.63 * I, 1.82, 3.45>, .04, .03) texture { Paint(PAINT) } } #declare I = I + 1; #end
    Crane(<.45, .17, 1.35>, .8, .7, -75)
    Tank(<3.08, .17, .5>, .18, .5, Hull)
    Antenna(<1.9, 1.95, 3.45>, .6)
    sphere { <1.35, .78, 1.6>, .045 texture { pigment { rgb <.8, .95, 1> } finish { emission 1.4 * POWER diffuse 0 } } } Wash(<1.3, .95, 1.5>, srgb <.6, .85, 1>, .4, .3)
  #end
}
Stripes(<1.15, .17, .6>, <2.7, .17, .7>)
Number("07", <2.2, .17, .27>, .32)
Building(Body, 4, 4, 2.0)
