// Scrap: a gear, broken plates, a pipe
#include "kit.inc"
#include "parts.inc"
Icon(1.36)
#declare Rust = texture { Plating(srgb <.46, .27, .17>, .4) finish { Matte } }
union { difference { union { object { Drum(0, .72, .26, 16, .04) } #declare I = 0; #while (I < 10) object { Slab(<.62, 0, -.12>, <.92, .26, .12>, .03, .04) rotate y * 36 * I } #declare I = I + 1; #end } cylinder { -y, y, .34 } texture { Steel } }
  torus { .36, .05 translate y * .26 texture { Edge } } rotate x * -38 rotate y * -40 translate y * .28 + AWAY * .1 }
#declare Luck = seed(12); #declare I = 0; #while (I < 11)
  object { Slab(<-.34, -.03, -.2>, <.34, .04, .2>, .08, .02) #if (mod(I, 3) = 0) texture { Rust } #else #if (mod(I, 3) = 1) texture { Hull } #else texture { Steel } #end #end
    scale .6 + .6 * rand(Luck) rotate <rand(Luck) * 70 - 35, rand(Luck) * 360, rand(Luck) * 70 - 35> translate RIGHT * (rand(Luck) * 1.4 - .7) - AWAY * (.2 + rand(Luck) * .5) - y * (.25 + .4 * rand(Luck)) }
  #declare I = I + 1; #end
cylinder { -RIGHT * .85 - y * .5 - AWAY * .4, RIGHT * .5 - y * .05 - AWAY * .7, .09 texture { Chrome } }
