// A shield generator: a bubble of force over its dish; KIND 0 blue, 1 violet, 2 green, 3 gold. Each has a ring more than the one before
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 0; #end
#declare Glows = array[4] { CYAN, VIOLET, GREEN, GOLD };  #declare Paints = array[4] { NAVY * 1.5, srgb <.32, .18, .60>, srgb <.12, .42, .20>, srgb <.62, .42, .10> };
#declare ACCENT = Glows[KIND];  #declare PAINT = Paints[KIND];
#macro Force(Strength, Clear) rgbt <ACCENT.red * Strength, ACCENT.green * Strength, ACCENT.blue * Strength, Clear> #end
Icon(1.3)
union {
  object { Drum(-y * 1.12, .78, .2, 8, .06) texture { Hull } } object { Drum(-y * .92, .56, .1, 24, 0) texture { Lamp(ACCENT) } } object { Drum(-y * .84, .66, .12, 8, .05) texture { Paint(PAINT) } }
  #declare I = 0; #while (I < 4) object { Slab(<.6, -1.08, -.13>, <.92, -.42, .13>, .05, .05) rotate y * (90 * I + 45) texture { Paint(PAINT) } } #declare I = I + 1; #end
  sphere { 0, .24 texture { pigment { aoi color_map { [.5 ACCENT * .6] [.75 ACCENT] [1 rgb 1] } } finish { emission .55 diffuse 0 } } }
  sphere { 0, .86 no_shadow hollow texture { pigment { aoi color_map { [.5 Force(1.2, 0)] [.58 Force(.8, .35)] [.75 Force(.5, .72)] [1 Force(.4, .86)] } } finish { emission .35 diffuse 0 specular .7 roughness .01 } } }
  #declare I = 0; #while (I <= KIND) torus { .96 + .03 * mod(I, 2), .05 rotate x * (12 + 34 * I) rotate y * 60 * I texture { Hull } } #declare I = I + 1; #end
  translate y * .12 }
