// The turning head of a turret, its foot in the picture's middle; FRAME of FRAMES around the circle, from grid x towards grid y. KIND 0 slugs, 1 beams, 2 gravity
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 0; #end
#ifndef (FRAME) #declare FRAME = 20; #end
#ifndef (FRAMES) #declare FRAMES = 24; #end
#declare Glows = array[3] { GOLD, RED, VIOLET };  #declare Paints = array[3] { srgb <.16, .30, .42>, srgb <.52, .12, .11>, srgb <.28, .16, .50> };
#declare ACCENT = Glows[KIND];  #declare PAINT = Paints[KIND];
Icon(image_width / 2 / sqrt(2) / TILE)            // as large as on the deck
union {
  #switch (KIND)
    #case (2)
      object { Drum(0, .55, .3, 8, .05) texture { Steel } } object { Drum(y * .3, .5, .04, 24, 0) texture { Lamp(ACCENT) } }
      #declare I = 0; #while (I < 2) object { Slab(<-.52 + .78 * I, .2, -.55>, <-.26 + .78 * I, .8, .45>, .06, .05) texture { Hull } } object { Slab(<-.48 + .78 * I, .32, -1.15>, <-.3 + .78 * I, .62, -.5>, .04, .05) texture { Paint(PAINT) } } box { <-.265 + .48 * I, .42, -1.05>, <-.235 + .48 * I, .5, .2> texture { Lamp(ACCENT) } } #declare I = I + 1; #end
      sphere { <0, .5, -.55>, .2 texture { pigment { aoi color_map { [.5 srgb <.85, .6, 1>] [.6 srgb <.35, .10, .75>] [.8 rgb .01] [1 rgb 0] } } finish { emission .5 diffuse 0 } } } object { Slab(<-.3, .3, .1>, <.3, .75, .6>, .08, .05) texture { Steel } }
    #break
    #else Turret(<0, 0, 0>, 1, 0, (KIND ? 1 : 2)) #if (KIND) #declare I = 0; #while (I < 4) torus { .12, .035 rotate x * 90 translate <0, .4, -.75 - I * .18> texture { Lamp(ACCENT) } } #declare I = I + 1; #end #end
  #end
  rotate y * (180 + 360 * FRAME / FRAMES) }
