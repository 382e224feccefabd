// An asteroid with crystals; LOOK 0 blue, 1 gold, 2 green, 3 bare
#include "kit.inc"
#include "parts.inc"
#ifndef (LOOK) #declare LOOK = 0; #end
#declare Glows = array[4] { CYAN, GOLD, srgb <.35, 1, .12>, STEEL };  #declare ACCENT = Glows[LOOK];
Stage(2, 2)
Rock(<1, .5, 1>, 1.2, 5 + LOOK * 3, 60)
#if (LOOK < 3)
Crystal(<1.35, .95, .55>, 1.5, 3)
Crystal(<.75, 1.2, .6>, 1.1, 1)
Crystal(<1.5, .55, .25>, .9, 5)
Wash(<1.75, 1.5, .0>, ACCENT, .35, .45)
#end
