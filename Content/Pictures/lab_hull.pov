// Hull lab: the ribs of a hull on a slipway, below a gantry
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#declare ACCENT = srgb <1, .48, .10>;  #declare PAINT = srgb <.60, .27, .07>;
Stage(3, 3)
Deck(3, 3)
#macro Rib(Z, R)                                  // one frame of the hull, open at the top
  difference { cylinder { <0, 0, Z>, <0, 0, Z + .07>, R + .07 } cylinder { <0, 0, Z - 1>, <0, 0, Z + 1>, R } plane { -y, -R * .72 } scale <1, .8, 1> }
#end
#declare Body = union {
  union {                                         // the slipway
    object { Slab(<.35, .17, .3>, <2.15, .28, 2.75>, .12, .03) texture { Steel } }
    Strip(<.44, .29, .42>, <.44, .29, 2.6>, .02) Strip(<2.06, .29, .42>, <2.06, .29, 2.6>, .02)
    #declare I = 0; #while (I < 4) object { Slab(<.75, .28, .55 + I * .58>, <1.75, .42, .67 + I * .58>, .02, .02) texture { Paint(GOLD) } } #declare I = I + 1; #end
  }
  union {                                         // keel and ribs, the stern already plated
    union {
      #declare I = 0; #while (I < 9) Rib(-1 + I * .23, .30 + .22 * sin(.35 + I * .31)) #declare I = I + 1; #end
      box { <-.05, -.46, -1.05>, <.05, -.34, 1.05> } texture { Paint(GOLD) } }
    difference { cylinder { <0, 0, (LEVEL > 1 ? -.1 : .3)>, <0, 0, 1>, .555 } cylinder { <0, 0, -2>, <0, 0, 2>, .5 } plane { -y, -.3 } scale <1, .8, 1> texture { Hull } }
    #declare I = 0; #while (I < 3) union { cylinder { <-.3 + I * .3, -.05, .9>, <-.3 + I * .3, -.05, 1.15>, .13 texture { Dark } } cylinder { <-.3 + I * .3, -.05, 1.1>, <-.3 + I * .3, -.05, 1.16>, .09 texture { Lamp(ACCENT) } } } #declare I = I + 1; #end
    translate <1.25, .86, 1.45> }
  union {                                         // the gantry
    #declare I = 0; #while (I < 2) object { Slab(<.26 + 1.84 * I, .17, 1.95>, <.44 + 1.84 * I, 1.75, 2.2>, .04, .03) texture { Hull } } #declare I = I + 1; #end
    object { Slab(<.2, 1.7, 1.92>, <2.34, 1.92, 2.23>, .05, .035) texture { Hull } } object { Slab(<.85, 1.66, 1.82>, <1.5, 2.02, 2.33>, .05, .04) texture { Paint(PAINT) } }
    Strip(<1.55, 1.82, 1.91>, <2.25, 1.82, 1.91>, .02)
    cylinder { <1.2, 1.7, 2.05>, <1.2, 1.25, 2.05>, .012 texture { Black() } } object { Slab(<.95, 1.15, 1.95>, <1.45, 1.25, 2.15>, .03, .02) texture { Hull } }
  }
  union {                                         // offices, plates
    object { Slab(<2.4, .17, 1.3>, <2.82, .8, 2.75>, .08, .04) texture { Paint(PAINT) } } Windows(<2.83, .5, 1.4>, <2.83, .5, 2.65>, 7, .09) Clutter(<2.48, .8, 1.4>, <2.72, .8, 2.6>, 5, 4)
    #declare I = 0; #while (I < 4) object { Slab(<2.4, .17 + I * .07, .4>, <2.78, .23 + I * .07, .95>, .03, .012) texture { #if (mod(I, 2)) Steel #else Hull #end } } #declare I = I + 1; #end
  }
  #if (LEVEL > 1)
    Crane(<2.5, .8, 2.45>, .7, .7, 60)
    object { Slab(<.2, 1.7, .75>, <2.34, 1.88, .95>, .05, .035) texture { Hull } } object { Slab(<1.2, 1.66, .68>, <1.7, 1.96, 1.02>, .05, .04) texture { Paint(PAINT) } }
    #declare I = 0; #while (I < 2) object { Slab(<.26 + 1.84 * I, .17, .77>, <.42 + 1.84 * I, 1.72, .93>, .04, .03) texture { Hull } } #declare I = I + 1; #end
  #end
}
Building(Body, 3, 3, 1.9)
