// The hall of the ship factory: a lit turntable before dark machinery
#include "kit.inc"
#include "parts.inc"
#declare U = 92 * image_width / 1280;
camera { orthographic location <0, 0, 0> + (AWAY + y) / sqrt(2) * .2 + (y - AWAY) * 40 direction AWAY - y right RIGHT * image_width / U up (AWAY + y) / sqrt(2) * image_height / U }
#declare Ground = texture { pigment { function { min(.999, Panels(x + .013, y + .371, z + .017, Chance(x + .013, y + 7.371, z + .017), .012) * (.62 + .7 * Wear(x * .6, y, z * .6)) + .06) }
    color_map { [0 srgb <.03, .045, .07>] [.055 srgb <.03, .045, .07>] [.065 srgb <.05, .075, .115>] [1 srgb <.085, .12, .175>] } scale 1.4 } finish { diffuse .7 specular .3 roughness .04 reflection { .0, .1 } } }
union {
  plane { y, 0 texture { Ground } }
  object { Drum(<0, 0, 0>, 4.5, .12, 64, .03) texture { Steel } }
  object { Drum(<0, .12, 0>, 4.19, .03, 96, 0) texture { Lamp(CYAN * .7) } }
  object { Drum(<0, .12, 0>, 4.12, .08, 64, .02) texture { Floor } }
  difference { cylinder { 0, y * .206, 3.3 } cylinder { -y, y, 3.24 } texture { Paint(WARM * .7) } }
  difference { cylinder { 0, y * .206, 1.9 } cylinder { -y, y, 1.87 } texture { Edge } }
  #declare I = 0; #while (I < 24) box { <3.5, .19, -.02>, <3.75, .21, .02> rotate y * 15 * I texture { #if (mod(I, 6) = 0) Lamp(WARM) #else Lamp(CYAN * .5) #end } } #declare I = I + 1; #end
  // the back wall: two rows of machinery to the far left and far right
  #declare I = 0; #while (I < 9)
    object { Slab(<-9 + I * 1.5, 0, 6.0>, <-7.7 + I * 1.5, 1.5 + .5 * mod(I * 7, 3), 7.4>, .12, .05) texture { Steel } } Windows(<-8.9 + I * 1.5, .7, 5.99>, <-7.8 + I * 1.5, .7, 5.99>, 5, .09)
    object { Slab(<-7.4, 0, 7.7 - I * 1.5 - 1.5>, <-6.0, 1.3 + .5 * mod(I * 5, 3), 7.5 - I * 1.5>, .12, .05) texture { Steel } } Windows(<-5.99, .6, 6.3 - I * 1.5>, <-5.99, .6, 7.3 - I * 1.5>, 5, .09)
    #declare I = I + 1; #end
  Crane(<-4.6, 0, 2.4>, 2.3, 1.7, -60) Crane(<2.4, 0, 4.9>, 2.3, 1.7, 20) 
  Tank(<-5, 0, -.8>, .36, 1.1, Hull) Tank(<-5, 0, -1.7>, .36, 1.1, Hull) Tank(<.6, 0, 5.3>, .36, 1.1, Hull) Tank(<-.4, 0, 5.3>, .36, 1.1, Hull)
  Wash(<0, 3, 0>, srgb <.5, .8, 1>, .35, 3)
}
