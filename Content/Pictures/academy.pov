// Academy: a hall of columns around a globe of light
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#declare ACCENT = srgb <.95, .82, .40>;  #declare PAINT = srgb <.62, .48, .16>;
Stage(3, 3)
Deck(3, 3)
#declare M = <1.45, 0, 1.55>;
#declare Body = union {
  union {
    #declare I = 0; #while (I < 3) object { Drum(M + y * (.17 + I * .09), 1.2 - I * .1, .09, 8, .03) texture { #if (I = 1) Steel #else Hull #end } } #declare I = I + 1; #end
    object { Drum(M + y * .44, .55, .05, 24, 0) texture { Lamp(ACCENT) } } object { Drum(M + y * .44, .47, .12, 16, .03) texture { Steel } }
  }
  union {                                         // columns carry a ring, open above the stage
    #declare I = 0; #while (I < 8)
      #if (I != 5 & I != 6) union { cylinder { <.86, .44, 0>, <.86, 1.25, 0>, .075 texture { Hull } } object { Drum(<.86, .44, 0>, .13, .1, 8, .02) texture { Steel } } object { Drum(<.86, 1.15, 0>, .13, .1, 8, .02) texture { Paint(PAINT) } } rotate y * (45 * I + 22.5) translate M } #end
      #declare I = I + 1; #end
    difference { object { Drum(M + y * 1.25, 1.06, .18, 8, .05) } cylinder { M, M + y * 3, .74 } texture { Hull } }
    torus { .75, .022 translate M + y * 1.43 texture { Lamp(ACCENT) } }
  }
  union {                                         // a world with its paths, of light
    sphere { 0, .40 texture { pigment { function { min(.999, Burns(x * 3, y * 3, z * 3)) } color_map { [.45 srgb <.08, .42, .75>] [.52 srgb <.5, .95, 1>] [1 srgb <.8, 1, 1>] } } finish { emission .42 * POWER diffuse .2 } } }
    torus { .56, .014 rotate <20, 0, 25> texture { Lamp(ACCENT) } } torus { .64, .010 rotate <-28, 0, -12> texture { Lamp(CYAN) } } sphere { <.56, 0, 0>, .05 rotate <20, 40, 25> texture { Lamp(ICE) } }
    translate M + y * (LEVEL > 1 ? 1.45 : 1.2) }
  Wash(M + y * 1.2, CYAN, .35, .6)
  union {
    object { Slab(<.3, .17, .32>, <1.05, .5, .62>, .06, .03) texture { Steel } } Windows(<.38, .36, .31>, <.98, .36, .31>, 5, .09) Clutter(<.4, .5, .4>, <.95, .5, .52>, 3, 4)
    Pad(<2.42, .17, .58>, .34)
  }
  #if (LEVEL > 1)                                 // four towers with flags of light
    #declare I = 0; #while (I < 4)
      union { object { Slab(<-.12, .17, -.12>, <.12, 1.55, .12>, .04, .03) texture { Hull } } object { Slab(<-.15, 1.55, -.15>, <.15, 1.68, .15>, .04, .03) texture { Paint(PAINT) } } box { <-.05, .5, -.13>, <.05, 1.4, .13> texture { Lamp(ACCENT) } } box { <-.13, .5, -.05>, <.13, 1.4, .05> texture { Lamp(ACCENT) } }
        translate #switch (I) #case (0) <.38, 0, 2.6> #break #case (1) <2.6, 0, 2.6> #break #case (2) <2.62, 0, 1.35> #break #else <1.35, 0, 2.72> #end }
      #declare I = I + 1; #end
  #end
}
Building(Body, 3, 3, 1.6)
