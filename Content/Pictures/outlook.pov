// A base as it is seen on the map of its planet's surroundings; LEVEL 1 to 5
#include "kit.inc"
#include "parts.inc"
Icon(2.35)
#declare Plate8 = object { Drum(-y * .42, (LEVEL > 2 ? 1.95 : 1.5), .36, 8, .07) };
object { Plate8 texture { Steel } } object { Drum(-y * .06, (LEVEL > 2 ? 1.82 : 1.38), .04, 8, 0) texture { Floor } } object { Drum(-y * .95, .7, .55, 8, .05) texture { Dark } } object { Drum(-y * .5, .82, .05, 24, 0) texture { Lamp(CYAN) } }
#declare I = 0; #while (I < 8) sphere { vrotate(x * (LEVEL > 2 ? 1.8 : 1.36), y * (45 * I + 22.5)), .05 texture { Lamp(CYAN) } } #declare I = I + 1; #end
// the tower grows, and more stands around it
union {
  object { Drum(0, .62, .26, 8, .04) texture { Steel } } WindowRing(y * .1, .58, .08, 8, 30) object { Drum(y * .26, .36, .3 + .14 * LEVEL, 8, 0) texture { Steel } }
  #declare I = 0; #while (I < 8) object { Slab(<.32, .26, -.06>, <.48, .5 + .14 * LEVEL, .06>, .02, .02) texture { Hull } rotate y * (45 * I + 22.5) } #declare I = I + 1; #end
  WindowRing(y * (.56 + .14 * LEVEL), .5, .12, 8, 26) object { Drum(y * (.68 + .14 * LEVEL), .6, .1, 8, .05) texture { Hull } } object { Drum(y * (.78 + .14 * LEVEL), .38, .08, 8, .03) texture { Paint(PAINT) } } sphere { y * (.84 + .14 * LEVEL), .2 texture { Hull } } Antenna(<.1, .84 + .14 * LEVEL, .25>, .5)
  translate AWAY * .15 }
#macro House(A, R, S, Skin) union { object { Slab(<-.22, 0, -.3>, <.22, .28 * S, .3>, .06, .03) texture { Steel } } object { Slab(<-.16, .28 * S, -.22>, <.16, .44 * S, .22>, .05, .03) texture { Skin } } Windows(<.225, .14, -.22>, <.225, .14, .22>, 4, .07) rotate y * A translate vrotate(x * R, y * A) } #end
House(10, 1.0, 1, texture { Paint(PAINT) }) House(150, 1.0, 1, texture { Paint(GOLD * .6) }) Tank(vrotate(x * 1.0, y * 70), .15, .4, Hull) Tank(vrotate(x * 1.0, y * 88), .15, .4, Hull)
#if (LEVEL > 1) House(215, 1.0, 1.4, texture { Paint(srgb <.14, .40, .30>) }) Dish(vrotate(x * 1.05, y * 110), .22, 20) #end
#if (LEVEL > 2) #declare I = 0; #while (I < 4) Turret(vrotate(x * 1.55, y * (90 * I + 45)), .28, -90 + 90 * I, 2) #declare I = I + 1; #end House(275, 1.1, 1.2, texture { Paint(srgb <.52, .12, .11>) }) #end
#if (LEVEL > 3) House(45, 1.42, 1.5, texture { Paint(PAINT) }) House(180, 1.5, 1.2, texture { Paint(srgb <.30, .16, .52>) }) Pad(vrotate(x * 1.5, y * 90), .24) #end
#if (LEVEL > 4) #declare I = 0; #while (I < 8) union { object { Slab(<1.70, -.02, -.34>, <1.86, .2, .34>, .03, .04) texture { Hull } } box { <1.855, .05, -.25>, <1.875, .09, .25> texture { Lamp(CYAN) } } rotate y * 45 * I } #declare I = I + 1; #end
  #declare I = 0; #while (I < 4) union { object { Drum(<1.78, 0, 0>, .14, .55, 8, .03) texture { Hull } } object { Drum(<1.78, .55, 0>, .1, .06, 8, 0) texture { Lamp(CYAN) } } rotate y * (90 * I + 22.5) } #declare I = I + 1; #end #end
