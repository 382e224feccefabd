// Radium pump: glowing cylinders below a rocking beam
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#declare ACCENT = srgb <.35, 1, .12>;  #declare PAINT = srgb <.16, .42, .12>;
Stage(3, 3)
Deck(3, 3)
#declare Glass = texture { pigment { aoi color_map { [.5 srgb <.10, .55, .05>] [.75 srgb <.35, 1, .12>] [1 srgb <.8, 1, .5>] } } finish { emission .32 * POWER diffuse .25 } }
#macro Cell(M, R, H)                              // a lit cylinder between two caps
  union {
    object { Drum(M, R * 1.25, .16, 12, .03) texture { Hull } } cylinder { M + y * .16, M + y * (H - .2), R * .86 texture { Glass } } object { Drum(M + y * (H - .2), R * 1.25, .16, 12, .04) texture { Hull } } object { Drum(M + y * (H - .04), R * .6, .09, 8, .03) texture { Paint(PAINT) } }
    #local J = 0; #while (J < 4) object { Slab(<R * .9, .16, -.05>, <R * 1.15, H - .2, .05>, .015, .015) rotate y * (90 * J + 12) translate M texture { Steel } } #local J = J + 1; #end }
#end
#declare Body = union {
  object { Slab(<.25, .17, 1.15>, <2.15, .4, 2.78>, .25, .035) texture { Steel } }
  Cell(<.72, .4, 1.72>, .30, 1.25)
  Cell(<1.45, .4, 2.35>, .30, 1.25)
  Wash(<1.1, .9, 1.2>, ACCENT, .35, .5)
  union {                                         // the beam on its trestle, its head over the well
    object { Lattice(<1.75, .17, 1.3>, .3, .1, 1.25, 3, .024) texture { Paint(GOLD) } }
    union {
      object { Slab(<-.10, -.08, -.95>, <.10, .10, .8>, .03, .03) texture { Paint(PAINT) } }
      object { Slab(<-.16, -.34, -1.12>, <.16, .18, -.88>, .05, .04) texture { Hull } } object { Slab(<-.2, -.22, .55>, <.2, .14, .92>, .05, .04) texture { Steel } }
      cylinder { <-.15, 0, 0>, <.15, 0, 0>, .09 texture { Chrome } }
      rotate x * 9 translate <1.75, 1.5, 1.3> }
    cylinder { <1.75, .2, .30>, <1.75, 1.15, .30>, .028 texture { Chrome } } object { Drum(<1.75, .17, .30>, .2, .16, 8, .03) texture { Steel } } torus { .13, .025 translate <1.75, .35, .30> texture { Lamp(ACCENT) } }
  }
  union {
    object { Slab(<2.35, .17, 1.5>, <2.82, .75, 2.75>, .08, .04) texture { Steel } } Windows(<2.83, .5, 1.6>, <2.83, .5, 2.65>, 7, .08) Clutter(<2.45, .75, 1.6>, <2.7, .75, 2.6>, 5, 7)
    #declare P = array[4] { <.5, .3, 1.2>, <.5, .3, .6>, <1.5, .3, .6>, <1.5, .3, .4> }; Pipe(P, 4, .05)
    Tank(<2.5, .17, .55>, .2, .6, Hull)
  }
  #if (LEVEL > 1)                                 // a third, higher cylinder, a store on the house
    Cell(<.72, .4, 2.42>, .30, 1.8)
    object { Slab(<2.4, .75, 2.1>, <2.76, 1.3, 2.7>, .07, .035) texture { Hull } } Strip(<2.77, 1.1, 2.18>, <2.77, 1.1, 2.62>, .02) object { Slab(<2.44, 1.3, 2.15>, <2.72, 1.4, 2.65>, .05, .03) texture { Paint(PAINT) } } Antenna(<2.58, 1.4, 2.5>, .6)
    Tank(<2.5, .17, 1.05>, .18, .75, Hull)
  #end
}
Building(Body, 3, 3, 1.7)
