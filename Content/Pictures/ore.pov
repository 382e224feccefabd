// A lump of ore
#include "kit.inc"
#include "parts.inc"
#declare ACCENT = GOLD;
Icon(1.36)
Rock(<0, 0, 0>, 1.2, 5, 40)
Rock(-RIGHT * .75 - y * .3 - AWAY * .4, .5, 9, 30)
light_source { (RIGHT * -.3 + y * 1.2 - AWAY * 1.6) * 60, rgb .5 parallel point_at 0 shadowless }
