// Stations; LOOK 0 store, 1 black market, 2 complex of others, 3 mining outpost
#include "kit.inc"
#include "parts.inc"
#ifndef (LOOK) #declare LOOK = 0; #end
#declare Glows = array[4] { CYAN, VIOLET, RED, GOLD };  #declare Paints = array[4] { NAVY * 1.2, srgb <.24, .12, .40>, srgb <.46, .10, .08>, srgb <.62, .36, .08> };
#declare ACCENT = Glows[LOOK];  #declare PAINT = Paints[LOOK];
Icon(2.05)
#declare Skin = texture { #if (LOOK = 1) Plating(DARK * 1.6, .4) finish { Sheen } #else Plating(HULL, .5) finish { Sheen } #end }
#macro Ring(R, H, N)                              // a ring of N halls with lit windows, on spokes
  union {
    #local J = 0; #while (J < N) union { object { Slab(<R - .2, -.17, -R * 3.1416 / N * .82>, <R + .2, .17, R * 3.1416 / N * .82>, .06, .05) #if (mod(J, 3)) texture { Skin } #else texture { Paint(PAINT) } #end } Windows(<R + .21, 0, -R * 2.4 / N>, <R + .21, 0, R * 2.4 / N>, 5, .08) rotate y * 360 * J / N } #local J = J + 1; #end
    torus { R, .11 texture { Steel } } torus { R, .03 translate y * .19 texture { Lamp(ACCENT) } }
    #local J = 0; #while (J < 4) object { Slab(<.2, -.06, -.07>, <R, .07, .07>, .02, .02) texture { Steel } rotate y * (90 * J + 22) } #local J = J + 1; #end
    translate y * H }
#end
#declare Spire = union {
  object { Drum(-y * 1.1, .34, .5, 8, .08) texture { Steel } } object { Drum(-y * .6, .5, .5, 8, .06) texture { Skin } } WindowRing(-y * .1, .44, .14, 8, 24) object { Drum(y * .04, .55, .2, 8, .08) texture { Paint(PAINT) } }
  object { Drum(y * .24, .34, .4, 8, .05) texture { Skin } } object { Drum(y * .64, .42, .12, 8, .05) texture { Steel } } object { Drum(y * .76, .2, .06, 16, 0) texture { Lamp(ACCENT) } } Antenna(y * .8, .7) };
#switch (LOOK)
  #case (0) object { Spire } Ring(1.45, -.2, 10) Ship(<1.5, -.3, -1.3>, .32, 60, texture { Paint(GOLD) }) Ship(<-1.6, .3, -.8>, .26, -30, texture { Paint(PAINT) }) #break
  #case (1) object { Spire scale <1.15, .8, 1.15> } #declare I = 0; #while (I < 5) union { object { Slab(<.5, -.3 + .14 * mod(I, 3), -.24>, <1.25 + .25 * mod(I * 2, 3), .16 + .1 * mod(I, 2), .24>, .08, .06) texture { Skin } } object { Slab(<.9, .2, -.14>, <1.2, .42, .14>, .04, .04) texture { Paint(PAINT) } } box { <.6, -.02, -.25>, <1.15, .04, .25> texture { Lamp(ACCENT) } } Antenna(<1.1, .4, 0>, .4) rotate y * 72 * I } #declare I = I + 1; #end #break
  #case (2) object { Spire scale 1.1 } Ring(1.5, -.4, 8) #declare I = 0; #while (I < 4) union { object { Drum(<1.5, -.2, 0>, .26, .5, 8, .05) texture { Skin } } Turret(<1.5, .3, 0>, .34, 0, 2) rotate y * (90 * I + 45) } #declare I = I + 1; #end #break
  #else Rock(-y * .75, 1.05, 8, 44) Crystal(<.7, -.4, -.75>, 1.2, 2) Crystal(<-.5, -.4, -1.0>, .9, 4)
    union { object { Drum(0, .62, .22, 8, .05) texture { Steel } } object { Drum(y * .22, .46, .3, 8, .05) texture { Skin } } WindowRing(y * .52, .4, .12, 8, 20) object { Drum(y * .64, .52, .16, 8, .06) texture { Paint(PAINT) } } object { Drum(y * .8, .2, .05, 16, 0) texture { Lamp(ACCENT) } } Antenna(<.2, .8, .2>, .6) translate <-.1, -.02, .2> }
    object { Lattice(<.85, -.5, .1>, .28, .1, 1.3, 4, .022) texture { Paint(GOLD) } } Crane(<-.85, -.3, -.2>, .8, .7, 20)
#end
