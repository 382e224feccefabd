// Weapon lab: a gun on a lit drum, and a coil gun on its test range
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#declare ACCENT = RED;  #declare PAINT = srgb <.52, .12, .11>;
Stage(3, 3)
Deck(3, 3)
#declare Body = union {
  union {
    object { Slab(<.3, .17, .75>, <2.2, .7, 2.7>, .32, .035) texture { Steel } }
    Ribs(<.7, .17, .75>, <1.85, .17, .75>, 4, .46)
    Windows(<.72, .52, .74>, <1.83, .52, .74>, 9, .08)
    Ribs(<2.2, .17, 1.15>, <2.2, .17, 2.3>, 4, .46)
    Windows(<2.21, .52, 1.17>, <2.21, .52, 2.28>, 9, .08)
    object { Drum(<1.25, .7, 1.72>, .86, .16, 12, .04) texture { Hull } }
    object { Drum(<1.25, .86, 1.72>, .72, .04, 24, 0) texture { Lamp(ACCENT) } }
  }
  Turret(<1.25, .88, 1.8>, (LEVEL > 1 ? 1.08 : .92), 14, (LEVEL > 1 ? 3 : 2))
  union {                                         // the test range: a long coil gun in its cradle
    object { Slab(<2.32, .17, .35>, <2.82, .36, 2.75>, .1, .03) texture { Dark } }
    cylinder { <2.57, .55, .4>, <2.57, .55, 2.55>, .11 texture { Chrome } }
    #declare I = 0; #while (I < 7) torus { .14, .04 rotate x * 90 translate <2.57, .55, .6 + I * .28> texture { #if (mod(I, 2) = 0) Lamp(ACCENT) #else pigment { HULL } finish { Sheen } #end } } #declare I = I + 1; #end
    object { Slab(<2.35, .3, 2.35>, <2.79, .85, 2.72>, .08, .04) texture { Paint(PAINT) } }
  }
  Tank(<.42, .17, .42>, .12, .46, Hull)
  Clutter(<1.5, .17, .35>, <2.1, .17, .45>, 4, 22)
  #if (LEVEL > 1)                                 // more shells, a mast, a second storey of lights
    Tank(<.76, .17, .42>, .12, .46, Hull) Tank(<1.1, .17, .42>, .12, .46, Hull)
    Antenna(<.55, .7, 2.45>, .8)
    Strip(<2.21, .64, 1.17>, <2.21, .64, 2.28>, .02) Strip(<.72, .64, .74>, <1.83, .64, .74>, .02)
  #end
}
Building(Body, 3, 3, 1.5)
