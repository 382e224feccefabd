// Turret: a ring for a gun between armoured walls; GUN puts one on it
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#ifndef (SKIN) #declare SKIN = 0; #end
#declare Paints = array[2] { srgb <.16, .30, .42>, srgb <.55, .07, .08> };
#declare PAINT = Paints[SKIN];
#declare Wall = texture { Hull }                    // a gun hides the roof, so paint is on the walls, too
#if (SKIN) #declare Wall = texture { Paint(PAINT) } #end
#ifndef (GUN) #declare GUN = 1; #end
Stage(3, 3)
Deck(3, 3)
#declare M = <1.5, 0, 1.5>;
#declare Body = union {
  union {
    object { Drum(M + y * .17, 1.22, .3, 8, .05) texture { Steel } }
    object { Drum(M + y * .47, .98, .16, 8, .05) texture { Hull } }
    object { Drum(M + y * .63, .78, .05, 24, 0) texture { Lamp(ACCENT) } }
    object { Drum(M + y * .63, .70, .08, 24, .03) texture { Dark } }
    #declare I = 0; #while (I < 8) box { <1.10, .26, -.12>, <1.135, .34, .12> rotate y * (45 * I + 0) translate M texture { Lamp(WARM) } } #declare I = I + 1; #end
  }
  #declare I = 0; #while (I < 4)                  // a shield of plates at each corner
    union {
      object { Slab(<.98, .17, -.34>, <1.28, (LEVEL > 1 ? .88 : .68), .34>, .08, .06) texture { Wall } }
      object { Slab(<1.02, (LEVEL > 1 ? .88 : .68), -.22>, <1.24, (LEVEL > 1 ? 1.0 : .78), .22>, .05, .04) texture { Paint(PAINT) } }
      box { <1.275, .36, -.18>, <1.295, .44, .18> texture { Lamp(ACCENT) } } rotate y * (90 * I + 45) translate M }
    #declare I = I + 1; #end
  #if (GUN) Turret(M + y * .68, (LEVEL > 1 ? 1.12 : 1), 14, (LEVEL > 1 ? 3 : 2)) #end
  Tank(<2.6, .17, .42>, .15, .45, Hull) Clutter(<.32, .17, .3>, <.5, .17, .5>, 3, 5)
  #if (LEVEL > 1) Tank(<2.6, .17, 2.6>, .15, .45, Hull) Antenna(<.42, .17, 2.58>, 1.3) #end
}
Building(Body, 3, 3, 1.5)
