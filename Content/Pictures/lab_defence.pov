// Defence lab: a ball of energy held by four arms below its field
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#declare PAINT = srgb <.10, .34, .56>;
Stage(3, 3)
Deck(3, 3)
#declare M = <1.35, 0, 1.65>;
#declare Body = union {
  union {
    object { Drum(M + y * .17, 1.08, .3, 12, .035) texture { Steel } }
    object { Drum(M + y * .47, .86, .12, 12, .035) texture { Hull } }
    object { Drum(M + y * .59, .5, .04, 24, 0) texture { Lamp(ACCENT) } }
    object { Drum(M + y * .59, .4, .18, 12, .05) texture { Dark } }
    #declare I = 0; #while (I < 12) box { <1.03, .28, -.09>, <1.065, .36, .09> rotate y * 30 * I translate M texture { Lamp(WARM) } } #declare I = I + 1; #end
  }
  #declare I = 0; #while (I < 4)
    union {
      object { Slab(<.62, .4, -.15>, <1.02, 1.05, .15>, .07, .05) texture { Hull } } object { Slab(<.58, 1.0, -.11>, <.88, 1.5, .11>, .05, .05) texture { Paint(PAINT) } }
      box { <1.01, .55, -.06>, <1.035, .9, .06> texture { Lamp(ACCENT) } } cone { <.62, 1.38, 0>, .08, <.42, 1.42, 0>, .03 texture { Chrome } } rotate y * 90 * I translate M }
    #declare I = I + 1; #end
  sphere { M + y * 1.42, .3 texture { pigment { aoi color_map { [.5 srgb <.10, .50, 1>] [.75 srgb <.35, .85, 1>] [1 rgb 1] } } finish { emission .6 * POWER diffuse .1 } } }
  torus { .46, .03 rotate <16, 0, 12> translate M + y * 1.42 texture { Chrome } }
  Wash(M + y * 1.42, ACCENT, .3, .7)
  union {
    object { Slab(<2.38, .17, .35>, <2.82, .62, 1.15>, .06, .035) texture { Steel } } Windows(<2.83, .45, .45>, <2.83, .45, 1.05>, 4, .08) Clutter(<2.45, .62, .45>, <2.72, .62, 1.05>, 5, 3)
    Tank(<.42, .17, .42>, .15, .5, Hull) Tank(<.8, .17, .42>, .15, .5, Hull)
  }
  #if (LEVEL > 1)                                 // a second ring around the ball, two emitters at the corners
    torus { .6, .025 rotate <-20, 0, 18> translate M + y * 1.42 texture { Chrome } }
    Antenna(<2.6, .62, 1.0>, .7)
    #declare I = 0; #while (I < 2)
      union { object { Drum(<0, .17, 0>, .2, .5, 8, .03) texture { Hull } } object { Drum(<0, .67, 0>, .15, .1, 8, 0) texture { Lamp(ACCENT) } } object { Drum(<0, .77, 0>, .2, .1, 8, .04) texture { Paint(PAINT) } }
        translate #if (I) <1.7, 0, .42> #else <2.6, 0, 2.6> #end }
      #declare I = I + 1; #end
  #end
}
Building(Body, 3, 3, 1.9)
#if (STATE = WHOLE)                               // the field itself: clear in the middle, bright at its edge
intersection { sphere { 0, 1.12 } plane { -y, -.02 } hollow no_shadow no_reflection no_radiosity
  texture { pigment { aoi color_map { [.5 srgb <.30, .80, 1> transmit .3] [.57 srgb <.2, .7, 1> transmit .76] [.72 srgb <.2, .7, 1> transmit .94] [1 srgb <.2, .7, 1> transmit .985] } } finish { emission .3 diffuse 0 specular .5 roughness .01 } }
  scale <1, 1.45, 1> translate M + y * .4 }
#end
