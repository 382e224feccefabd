// Antenna: a large dish on a tripod
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#declare ACCENT = srgb <.15, .95, .75>;  #declare PAINT = srgb <.08, .40, .38>;
Stage(3, 3)
Deck(3, 3)
#declare M = <1.45, 0, 1.7>;
#declare Body = union {
  union {
    object { Drum(M + y * .17, .95, .25, 8, .04) texture { Steel } } object { Drum(M + y * .42, .7, .1, 8, .04) texture { Hull } } object { Drum(M + y * .52, .5, .04, 24, 0) texture { Lamp(ACCENT) } }
    #declare I = 0; #while (I < 3) cylinder { <.42, .5, 0>, <.06, 1.3, 0>, .045 rotate y * (120 * I + 20) translate M texture { Paint(GOLD) } } #declare I = I + 1; #end
    object { Drum(M + y * 1.18, .18, .2, 8, .04) texture { Steel } }
  }
  union {                                         // the dish of ribs and plates, its feed in the middle
    difference { sphere { y * 1.5, 1.5 } sphere { y * 1.5, 1.44 } plane { -y, -.46 } texture { Hull } }
    #declare I = 0; #while (I < 12) intersection { torus { 1.455, .022 rotate x * 90 translate y * 1.5 } plane { y, .46 } plane { -x, 0 } rotate y * 30 * I texture { Steel } } #declare I = I + 1; #end
    torus { 1.085, .04 translate y * .46 texture { Edge } } torus { .6, .018 translate y * .16 texture { Lamp(ACCENT) } }
    #declare I = 0; #while (I < 3) cylinder { <.75, .24, 0>, <.05, 1.05, 0>, .018 rotate y * (120 * I + 30) texture { Chrome } } #declare I = I + 1; #end
    object { Drum(<0, 1.0, 0>, .1, .14, 8, .03) texture { Paint(PAINT) } } sphere { y * 1.0, .07 texture { Lamp(ACCENT) } }
    scale (LEVEL > 1 ? 1 : .82) rotate x * -38 rotate y * 22 translate M + y * 1.32 }
  union {
    object { Slab(<2.3, .17, .4>, <2.82, .6, 1.3>, .08, .04) texture { Steel } } Windows(<2.83, .42, .5>, <2.83, .42, 1.2>, 5, .08) Clutter(<2.4, .6, .5>, <2.7, .6, 1.2>, 4, 5)
    Clutter(<.35, .17, .35>, <1.2, .17, .45>, 5, 31)
  }
  #if (LEVEL > 1)
    Dish(<2.55, .6, 1.0>, .26, 30) Antenna(<2.62, .17, 2.62>, 1.6) Antenna(<.4, .17, .4>, 1.0) Tank(<1.75, .17, .42>, .14, .42, Hull)
  #end
}
Building(Body, 3, 3, 1.9)
