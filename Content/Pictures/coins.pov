// Coins as the store sells them; KIND 0 a few to 4 a chest full
#include "kit.inc"
#include "parts.inc"
#ifndef (KIND) #declare KIND = 2; #end
#declare ACCENT = GOLD;
#declare WIDE = (KIND = 0 ? 3.5 : 4.9);  // a few are seen from nearer, or they would be lost on their card
camera { orthographic location (y - AWAY) * 40 + y * (KIND = 0 ? .3 : .55) direction AWAY - y right RIGHT * WIDE up (AWAY + y) / sqrt(2) * WIDE * .875 }
#declare Metal = texture { pigment { srgb <.98, .50, .09> } finish { diffuse .58 specular .6 roughness .03 reflection { .04, .2 } metallic } }
#declare Edge = texture { pigment { srgb <1, .70, .26> } finish { Sheen } }
#declare Mark = array[4] { <0, 0, -.24>, <-.17, 0, 0>, <0, 0, .24>, <.17, 0, 0> };
#declare Coin = union {
  object { Drum(<0, 0, 0>, .5, .1, 32, .025) texture { Metal } }
  difference { cylinder { y * .09, y * .115, .46 } cylinder { 0, y, .37 } texture { Edge } }
  object { Plate(Mark, 4, .09, .14, .03) texture { Edge } } }
#declare Luck = seed(11 + KIND);
#macro Stack(X, Z, N) #local I = 0; #while (I < N) object { Coin rotate y * 360 * rand(Luck) translate <X + (rand(Luck) - .5) * .05, I * .118, Z + (rand(Luck) - .5) * .05> } #local I = I + 1; #end #end
#macro Loose(X, Z, H, A) object { Coin rotate x * A rotate y * 360 * rand(Luck) translate <X, H, Z> } #end
// a heap: coins that lie on a dome of radius R and height H around M
#macro Heap(M, R, H, N) #local I = 0; #while (I < N)
    #local A = I * 137.5; #local D = sqrt((I + .5) / N);
    object { Coin rotate x * (D * 46 + 26 * (rand(Luck) - .5)) translate <0, H * (1 - D * D) + .02 * rand(Luck), 0> translate z * D * R rotate y * A rotate y * 8 * rand(Luck) translate M }
    #local I = I + 1; #end #end
union {
  #switch (KIND)
  #case (0) Stack(-.1, .25, 4) Stack(.75, -.1, 2) Loose(-.55, -.62, .02, 0) Loose(.1, -.72, .16, 24) #break
  #case (1) Stack(-.65, .35, 6) Stack(.42, .62, 8) Stack(.05, -.42, 4) Stack(1.08, -.28, 2) Loose(-.95, -.72, .02, 0) Loose(.72, -1.0, .14, 22) #break
  #case (2) Stack(-1.0, .55, 7) Stack(.02, .95, 12) Stack(1.1, .8, 8) Stack(-.45, -.4, 9) Stack(.62, -.18, 6) Stack(1.5, -.4, 3) Stack(.15, -1.15, 3) Loose(-1.3, -.75, .02, 0) Loose(1.05, -1.15, .14, 22) Loose(-.7, -1.35, .02, 0) #break
  #else
    #declare S = (KIND = 3 ? 1 : 1.16);
    union {       // an open chest
      object { Slab(<-1.12, -.02, -.8>, <1.12, 1.0, .8>, .05, .04) texture { Paint(NAVY * (KIND = 3 ? 1 : .9)) } }
      #declare I = 0; #while (I < 4) object { Slab(<-1.24, -.05, -.92>, <-.86, 1.1, -.54>, .09, .06) scale <1 - 2 * mod(I, 2), 1, 1 - 2 * int(I / 2)> texture { Hull } } #declare I = I + 1; #end
      object { Slab(<-.9, .86, -.9>, <.9, 1.07, -.74>, .02, .05) texture { Hull } } object { Slab(<1.06, .86, -.6>, <1.22, 1.07, .6>, .02, .05) texture { Hull } } object { Slab(<-1.22, .86, -.6>, <-1.06, 1.07, .6>, .02, .05) texture { Hull } } object { Slab(<-.9, .86, .74>, <.9, 1.07, .9>, .02, .05) texture { Hull } }
      object { Slab(<-.24, .3, -.92>, <.24, .8, -.74>, .05, .05) texture { Hull } } box { <-.12, .44, -.95>, <.12, .66, -.9> texture { Lamp(GOLD) } } box { <1.1, .2, -.4>, <1.13, .26, .4> texture { Lamp(GOLD) } }
      Heap(<0, .98, 0>, .86, .62, 30) translate <-.1, 0, .25> scale S }
    Stack(-.75, -1.25, 3) Loose(.1, -1.35, .03, 0) Loose(.75, -1.2, .2, 26) Stack(1.75, -.45, 4)
    #if (KIND = 4) Stack(1.65, .65, 9) Stack(-1.68, -.35, 6) Stack(1.2, -1.2, 2) Loose(-1.2, -1.5, .03, 0) #end
  #end
  rotate y * 0 }
plane { y, -.001 pigment { rgbt 1 } finish { diffuse 0 } no_shadow }
