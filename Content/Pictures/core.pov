// What research yields: a core of light in a frame; KIND 0 weapons, 1 defence, 2 hulls, 3 academy
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 0; #end
#declare Tones = array[4] { RED, CYAN, srgb <1, .48, .10>, srgb <.95, .82, .40> };  #declare Paints = array[4] { srgb <.52, .12, .11>, srgb <.10, .34, .56>, srgb <.60, .27, .07>, srgb <.62, .48, .16> };
#declare ACCENT = Tones[KIND];  #declare PAINT = Paints[KIND];
Icon(1.25)
object { Drum(-y * 1.0, .78, .22, 8, .06) texture { Hull } } object { Drum(-y * .78, .58, .06, 24, 0) texture { Lamp(ACCENT) } } object { Drum(y * .78, .62, .2, 8, .06) texture { Hull } } object { Drum(y * .98, .36, .1, 8, .04) texture { Paint(PAINT) } }
#declare I = 0; #while (I < 4) object { Slab(<.54, -.9, -.1>, <.76, .9, .1>, .04, .04) rotate y * (90 * I + 0) texture { Paint(PAINT) } } #declare I = I + 1; #end
sphere { 0, .36 texture { pigment { aoi color_map { [.5 ACCENT * .6] [.75 ACCENT] [1 rgb 1] } } finish { emission .55 diffuse 0 } } }
torus { .48, .022 rotate <26, 0, 12> texture { Lamp(ACCENT) } } torus { .46, .014 rotate <-40, 0, -26> texture { Chrome } }
