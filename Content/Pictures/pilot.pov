// A pilot in a helmet, SUIT 0 to 3
#include "kit.inc"
#include "parts.inc"
#ifndef (SUIT) #declare SUIT = 0; #end
#declare Skins = array[4] { srgb <.10, .28, .46>, srgb <.60, .22, .08>, srgb <.30, .14, .50>, srgb <.16, .32, .14> };
#declare Visors = array[4] { srgb <.10, .55, .90>, srgb <1, .45, .10>, srgb <.75, .20, 1>, srgb <.35, .95, .15> };
#declare ACCENT = Visors[SUIT];  #declare PAINT = Skins[SUIT];
Icon(1.02)
#declare Shell = union {
  difference { sphere { 0, .80 scale <.9, 1, 1.02> } sphere { <0, -.06, -.75>, .62 scale <.95, .82, 1> } texture { Paint(PAINT) } }
  sphere { 0, .74 scale <.9, 1, 1.02> texture { pigment { gradient y color_map { [0 ACCENT * .10] [.35 ACCENT * .35] [.62 ACCENT * 1.1] [.72 ACCENT * .4] [1 ACCENT * .05] } scale 1.3 translate -y * .75 } finish { emission .10 diffuse .25 specular 1 roughness .004 reflection { .12, .55 } } } }
  object { Slab(<-.07, .38, -.72>, <.07, .9, .5>, .03, .04) texture { Hull } }
  #declare I = -1; #while (I < 2)
    object { Drum(<0, 0, 0>, .25, .16, 12, .05) rotate z * -90 * I translate <.66 * I, -.02, .02> texture { Steel } } object { Drum(<0, 0, 0>, .12, .2, 12, .03) rotate z * -90 * I translate <.68 * I, -.02, .02> texture { Lamp(ACCENT) } }
    object { Slab(<-.1, -.55, -.62>, <.1, -.1, -.1>, .04, .05) rotate z * 14 * I translate <.52 * I, -.1, -.02> texture { Hull } }
    object { Slab(<-.5, -.2, -.5>, <.5, .2, .5>, .2, .09) rotate z * -24 * I translate <.88 * I, -1.12, .12> texture { Paint(PAINT) } }
    object { Slab(<-.36, .18, -.36>, <.36, .26, .36>, .14, .04) rotate z * -24 * I translate <.88 * I, -1.12, .12> texture { Hull } }
    #declare I = I + 2; #end
  object { Slab(<-.3, -.82, -.78>, <.3, -.52, -.2>, .14, .07) texture { Hull } }
  #declare I = 0; #while (I < 3) box { <-.15, -.74 + I * .07, -.80>, <.15, -.71 + I * .07, -.7> texture { Black() } } #declare I = I + 1; #end
  object { Drum(-y * 1.05, .6, .34, 16, .08) texture { Dark } } object { Slab(<-.6, -1.7, -.5>, <.6, -.92, .5>, .2, .08) texture { Steel } }
}
object { Shell rotate y * 28 translate y * .14 transform FACING }
