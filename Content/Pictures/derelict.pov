// What is left of a ship; LOOK 0 to 2
#declare STATE = 3;
#include "kit.inc"
#include "parts.inc"
#include "states.inc"
#ifndef (LOOK) #declare LOOK = 0; #end
#declare Skins = array[3] { NAVY, srgb <.55, .16, .10>, srgb <.55, .40, .12> };
Icon(2.05)
#declare Hulk = union { Ship(0, 1.3, 0, texture { Paint(Skins[LOOK]) }) object { Slab(<-.25, .3, -.2>, <.25, .62, .7>, .08, .04) texture { Hull } } };
#declare Luck = seed(5 + LOOK * 9);
object { Hulk clipped_by { plane { z, -.1 rotate <14, 20, 0> } } rotate <12, 0, -22> rotate y * (20 + LOOK * 30) translate <-.3, .1, -.35> }
object { Hulk clipped_by { plane { -z, -.25 rotate <-10, -16, 0> } } rotate <-16, 0, 26> rotate y * (44 + LOOK * 24) translate <.35, -.1, .55> }
#declare I = 0; #while (I < 22) object { Slab(<-.1, -.02, -.07>, <.1, .02, .07>, .02, .01) #if (mod(I, 2)) texture { Hull } #else texture { Steel } #end scale .5 + rand(Luck) rotate <rand(Luck), rand(Luck), rand(Luck)> * 360 translate <rand(Luck) * 2.4 - 1.2, rand(Luck) * .8 - .4, rand(Luck) * 2.4 - 1.2> } #declare I = I + 1; #end
Fire(<.1, .0, .1>, .3, 3) 
light_source { (y * .4 - AWAY) * 90, srgb <.55, .74, 1> * .3 parallel point_at 0 shadowless }
