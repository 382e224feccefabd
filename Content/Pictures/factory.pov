// Ship factory: a lit hall with a ship on its way out
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
Stage(4, 4)
Deck(4, 4)
#declare Body = union {
  Hall(<.45, .17, 1.55>, <2.95, 1.5, 3.75>)
  Wash(<1.7, .9, 2.4>, WARM, .5, .8)
  object { Slab(<.75, .17, .25>, <2.65, .22, 1.7>, .1, .0) texture { Steel } }
  Strip(<.83, .23, .35>, <.83, .23, 1.6>, .022)
  Strip(<2.57, .23, .35>, <2.57, .23, 1.6>, .022)
  Stripes(<.76, .22, 1.45>, <2.64, .22, 1.6>)
  Number("04", <.95, .22, .38>, .36)
  #declare I = 0; #while (I < 4) box { <1.62, .22, .35 + I * .3>, <1.78, .224, .5 + I * .3> texture { Paint(WARM) } } #declare I = I + 1; #end
  Ship(<1.7, .36, 1.3>, .92, 0, texture { Paint(PAINT) })
  object { Slab(<.9, 1.42, 3.2>, <2.5, 1.7, 3.7>, .1, .035) texture { Steel } }
  Clutter(<1.1, 1.7, 3.35>, <2.3, 1.7, 3.5>, 6, 41)
  union {                                       // offices and energy at the right
  object { Slab(<3.08, .17, 1.7>, <3.78, .95, 3.75>, .15, .035) texture { Steel } }
  Ribs(<3.78, .17, 1.95>, <3.78, .17, 3.5>, 4, .6)
  Windows(<3.79, .74, 2.0>, <3.79, .74, 3.45>, 13, .07)
  Windows(<3.79, .46, 2.0>, <3.79, .46, 3.45>, 13, .07)
  object { Slab(<3.15, .95, 2.7>, <3.7, 1.5, 3.65>, .14, .035) texture { Hull } }
  object { Slab(<3.22, 1.5, 2.85>, <3.62, 1.62, 3.5>, .1, .03) texture { Paint(PAINT) } }
  Strip(<3.71, 1.28, 2.87>, <3.71, 1.28, 3.47>, .022)
  Strip(<3.3, 1.28, 2.69>, <3.56, 1.28, 2.69>, .022)
  Clutter(<3.25, .95, 1.95>, <3.6, .95, 2.5>, 7, 9)
  }
  union {                                       // the yard: a crane over hull parts, stores
  Crane(<3.45, .17, 1.2>, .85, .6, 20)
  object { Slab(<2.95, .17, .35>, <3.2, .38, .6>, .04, .03) texture { Paint(WARM) } }
  object { Slab(<3.28, .17, .32>, <3.62, .4, .66>, .04, .03) texture { Hull } }
  object { Slab(<2.95, .17, .75>, <3.2, .42, 1.0>, .04, .03) texture { Paint(PAINT) } }
  Tank(<.42, .17, .45>, .15, .5, Hull)
  Tank(<.42, .17, .85>, .15, .5, Hull)
  Clutter(<.35, .17, 1.2>, <.5, .17, 1.45>, 3, 7)
  }
  #if (LEVEL > 1)                                 // a control tower over the hall, heavier drives, a beacon
    object { Drum(<1.7, 1.7, 3.45>, .34, .42, 8, .03) texture { Hull } }
    WindowRing(<1.7, 2.12, 3.45>, .42, .16, 8, 24)
    object { Drum(<1.7, 2.28, 3.45>, .5, .1, 8, .04) texture { Paint(PAINT) } }
    object { Drum(<1.7, 2.38, 3.45>, .2, .05, 8, 0) texture { Lamp(ACCENT) } }
    Antenna(<3.4, 1.62, 3.2>, .9)
    Dish(<3.42, 1.62, 2.95>, .26, 20)
    #declare I = 0; #while (I < 3) Tank(<2.35 + I * -.65, 1.42 - .16 * abs(I - 1) , 2.9>, .0001, .01, Hull) #declare I = I + 1; #end
  #end
}
Building(Body, 4, 4, 1.7)
