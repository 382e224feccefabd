// Scaffolding around a building of WIDE x DEEP that grows while it works: drawn over its picture
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
Stage(WIDE, DEEP)
#declare High = (min(WIDE, DEEP) > 3 ? .5 : .42);
#declare I = 0; #while (I < 3) Scaffold(<WIDE * .1, .17 + High * I, DEEP * .1>, <WIDE * .9, .17 + High * (I + 1), DEEP * .88>, int(WIDE + DEEP)) #declare I = I + 1; #end
Crane(<WIDE * .93, .1, DEEP * .1>, WIDE * .62, WIDE * .42, 52)
object { Slab(<WIDE * .3, .17, .12>, <WIDE * .3 + .4, .36, .34>, .03, .02) texture { Paint(WARM * .6) } } object { Slab(<WIDE * .55, .17, .1>, <WIDE * .55 + .3, .3, .3>, .03, .02) texture { Steel } }
