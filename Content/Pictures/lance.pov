// A family of beam weapons, KIND 0 to 9
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 2; #end
#declare Glows = array[10] { srgb <.25, .75, 1>, srgb <.2, 1, .45>, srgb <1, .22, .12>, srgb <1, .55, .08>, srgb <.95, .85, .2>, srgb <.25, .45, 1>, srgb <.62, .25, 1>, srgb <1, .3, .55>, srgb <.6, .95, 1>, srgb <.35, .2, 1> };
#declare Paints = array[10] { srgb <.13, .33, .50>, srgb <.10, .36, .22>, srgb <.52, .10, .08>, srgb <.60, .30, .06>, srgb <.45, .40, .10>, srgb <.10, .20, .50>, srgb <.30, .14, .50>, srgb <.50, .12, .30>, srgb <.20, .42, .52>, srgb <.16, .12, .36> };
#declare ACCENT = Glows[KIND];  #declare PAINT = Paints[KIND];
Icon(1.5)
#macro Barrel(X, L, R, N)     // from the breech to the muzzle, along -z, with N glowing rings
  union {
    cylinder { <X, 0, .1>, <X, 0, -L>, R texture { Chrome } } cylinder { <X, 0, .1>, <X, 0, -L * .3>, R * 1.5 texture { Steel } }
    #local J = 0; #while (J < N) torus { R * 1.55, R * .42 rotate x * 90 translate <X, 0, -L * (.36 + .5 * J / N)> texture { #if (mod(J, 2)) Steel #else Lamp(ACCENT) #end } } #local J = J + 1; #end
    cylinder { <X, 0, -L * .93>, <X, 0, -L>, R * 1.5 texture { Hull } } cylinder { <X, 0, -L - .005>, <X, 0, -L + .01>, R * 1.05 texture { Lamp(ACCENT) } } }
#end
#macro Body(W, H, L) union {
    object { Slab(<-W, -H, 0>, <W, H * .7, L>, .12, .06) texture { Hull } } object { Slab(<-W * .7, H * .7, L * .12>, <W * .7, H * 1.0, L * .85>, .1, .05) texture { Paint(PAINT) } }
    object { Slab(<-W - .08, -H * .7, L * .3>, <W + .08, H * .3, L * .9>, .05, .05) texture { Steel } } box { <-W * .82, -H * .1, -.01>, <W * .82, H * .12, .02> texture { Lamp(ACCENT) } } box { <W + .07, -H * .3, L * .4>, <W + .09, -H * .1, L * .8> texture { Lamp(ACCENT) } }
    object { Drum(<0, -H - .3, L * .5>, W * .9, .32, 12, .04) texture { Dark } } } #end
union {
  #switch (KIND)
    #case (0) Body(.42, .36, 1.1) Barrel(0, 1.25, .1, 4) #break
    #case (1) Body(.42, .36, 1.1) Barrel(0, 1.5, .08, 3) object { Slab(<-.1, .3, -.3>, <.1, .5, .5>, .03, .03) texture { Dark } } cylinder { <0, .42, -.45>, <0, .42, .3>, .09 texture { Chrome } } #break
    #case (2) Body(.62, .38, 1.15) Barrel(-.32, 1.35, .12, 5) Barrel(.32, 1.35, .12, 5) #break
    #case (3) Body(.62, .46, 1.2) Barrel(0, 1.25, .24, 5) #break
    #case (4) Body(.5, .42, 1.1) Barrel(0, 1.75, .13, 8) #break
    #case (5) Body(.6, .44, 1.05) Barrel(-.34, 1.1, .09, 3) Barrel(.34, 1.1, .09, 3) Barrel(0, 1.2, .09, 3) #break
    #case (6) Body(.5, .42, 1.1) #declare I = 0; #while (I < 3) object { Slab(<-.07, .25, -1.45>, <.07, .42, .1>, .03, .04) rotate z * (120 * I + 60) texture { Hull } } #declare I = I + 1; #end sphere { <0, 0, -1.0>, .24 texture { Lamp(ACCENT) } } #break
    #case (7) Body(.6, .46, 1.1) Barrel(0, .9, .2, 2) difference { cone { <0, 0, -.8>, .2, <0, 0, -1.35>, .62 } cone { <0, 0, -.85>, .14, <0, 0, -1.4>, .58 } texture { Hull } } sphere { <0, 0, -1.1>, .2 texture { Lamp(ACCENT) } } #break
    #case (8) Body(.62, .4, 1.1) Barrel(-.34, 1.4, .1, 2) Barrel(.34, 1.4, .1, 2) sphere { <0, .05, -.5>, .2 texture { Lamp(ACCENT) } } #break
    #else Body(.6, .46, 1.1) #declare I = 0; #while (I < 6) Barrel(0, 1.2, .07, 2) #declare I = I + 1; #end torus { .42, .07 rotate x * 90 translate -z * .8 texture { Hull } } torus { .42, .03 rotate x * 90 translate -z * .9 texture { Lamp(ACCENT) } }
  #end
  translate z * .1 rotate y * -102 translate <0, .12, 0> }
