// Scaffolding around a building that grows while it works: drawn over its picture
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
Stage(UNITS, UNITS)
#declare High = (UNITS > 3 ? .5 : .42);
#declare I = 0; #while (I < 3) Scaffold(<UNITS * .1, .17 + High * I, UNITS * .1>, <UNITS * .9, .17 + High * (I + 1), UNITS * .88>, UNITS * 2) #declare I = I + 1; #end
Crane(<UNITS * .93, .1, UNITS * .1>, UNITS * .62, UNITS * .42, 52)
object { Slab(<UNITS * .3, .17, .12>, <UNITS * .3 + .4, .36, .34>, .03, .02) texture { Paint(WARM * .6) } } object { Slab(<UNITS * .55, .17, .1>, <UNITS * .55 + .3, .3, .3>, .03, .02) texture { Steel } }
