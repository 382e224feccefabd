// Workshop: a hall with a saw-tooth roof, arms at work, chimneys
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#declare ACCENT = VIOLET;  #declare PAINT = srgb <.30, .18, .52>;
Stage(3, 3)
Deck(3, 3)
#declare Body = union {
  union {                                         // the hall
    object { Slab(<.3, .17, 1.1>, <2.3, .85, 2.75>, .1, .035) texture { Steel } }
    Ribs(<.5, .17, 1.1>, <2.1, .17, 1.1>, 5, .6) Windows(<.55, .42, 1.09>, <1.2, .42, 1.09>, 5, .12)
    Ribs(<2.3, .17, 1.3>, <2.3, .17, 2.6>, 4, .6) Windows(<2.31, .5, 1.35>, <2.31, .5, 2.55>, 8, .1)
  }
  union {                                         // three teeth of glass and plates
    #declare I = 0; #while (I < 3)
      mesh { #local Z = 1.16 + I * .52;
        triangle { <.36, .85, Z>, <2.24, .85, Z>, <2.24, 1.27, Z + .06> } triangle { <.36, .85, Z>, <2.24, 1.27, Z + .06>, <.36, 1.27, Z + .06> } texture { pigment { gradient x color_map { [.1 rgb .01] [.1 WARM] } scale .235 translate x * .36 } finish { emission .5 * POWER diffuse .2 } } }
      mesh { triangle { <.36, 1.27, Z + .06>, <2.24, 1.27, Z + .06>, <2.24, .85, Z + .5> } triangle { <.36, 1.27, Z + .06>, <2.24, .85, Z + .5>, <.36, .85, Z + .5> } triangle { <2.24, .85, Z>, <2.24, 1.27, Z + .06>, <2.24, .85, Z + .5> } triangle { <.36, .85, Z>, <.36, 1.27, Z + .06>, <.36, .85, Z + .5> } texture { Hull } }
      box { <.34, 1.25, Z + .02>, <2.26, 1.31, Z + .1> texture { Paint(PAINT) } }
      #declare I = I + 1; #end
  }
  union {                                         // a lit gate, a belt with what was made
    box { <1.32, .17, 1.085>, <2.0, .7, 1.12> texture { Lamp(ACCENT * .8) } } object { Slab(<1.26, .17, 1.0>, <1.34, .78, 1.14>, .01, .02) texture { Hull } } object { Slab(<1.98, .17, 1.0>, <2.06, .78, 1.14>, .01, .02) texture { Hull } } object { Slab(<1.26, .7, 1.0>, <2.06, .8, 1.14>, .01, .02) texture { Paint(PAINT) } }
    object { Slab(<1.4, .17, .3>, <1.92, .3, 1.1>, .03, .02) texture { Dark } } Strip(<1.39, .3, .34>, <1.39, .3, 1.05>, .015) Strip(<1.93, .3, .34>, <1.93, .3, 1.05>, .015)
    object { Slab(<1.5, .3, .4>, <1.8, .5, .62>, .03, .03) texture { Paint(GOLD) } } object { Slab(<1.52, .3, .76>, <1.8, .46, .96>, .03, .03) texture { Hull } }
    #declare I = 0; #while (I < 2)                // arms
      union { object { Drum(<0, .17, 0>, .15, .14, 8, .03) texture { Steel } } cylinder { <0, .3, 0>, <.12, .75, 0>, .05 } sphere { <.12, .75, 0>, .08 texture { Steel } } cylinder { <.12, .75, 0>, <.42, .62, 0>, .04 } cone { <.42, .62, 0>, .05, <.46, .5, 0>, .02 texture { Chrome } } texture { Paint(GOLD) }
        #if (I) rotate y * 180 translate <2.32, 0, .62> #else translate <1.0, 0, .5> #end }
      #declare I = I + 1; #end
  }
  union {
    #declare I = 0; #while (I < (LEVEL > 1 ? 3 : 2)) union { cylinder { <0, .17, 0>, <0, 1.65, 0>, .13 texture { Steel } } cylinder { <0, 1.5, 0>, <0, 1.56, 0>, .15 texture { Lamp(ACCENT) } } cylinder { <0, 1.6, 0>, <0, 1.7, 0>, .155 texture { Hull } } cylinder { <0, 1.69, 0>, <0, 1.705, 0>, .11 texture { Black() } } translate <2.6, 0, 2.6 - I * .42> } #declare I = I + 1; #end
    Clutter(<.4, .17, .35>, <.75, .17, .8>, 5, 8)
  }
  #if (LEVEL > 1)
    object { Slab(<.45, 1.0, 2.3>, <1.15, 1.75, 2.72>, .06, .04) texture { Hull } } Windows(<.55, 1.5, 2.29>, <1.05, 1.5, 2.29>, 4, .1) object { Slab(<.5, 1.75, 2.35>, <1.1, 1.86, 2.68>, .06, .03) texture { Paint(PAINT) } } Antenna(<.8, 1.86, 2.5>, .6)
  #end
}
Building(Body, 3, 3, 1.5)
