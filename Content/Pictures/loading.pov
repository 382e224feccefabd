// What the loading screen shows: a base over its world, ships on their way to it
#include "space.inc"
#include "sky.inc"
#include "kit.inc"
#include "parts.inc"
#declare U = image_width / 16;                    // pixels a unit: the picture is 16 wide, 0 in its middle
camera { orthographic location -z * 60 direction z right x * 16 up y * 16 * image_height / image_width }
plane { z, 400 texture { Sky scale 3.4 translate <-2, 1, 0> } no_shadow no_reflection }
// the world fills the right side, its light comes from the star at the upper left
light_group {
  Sunlight()
  union {
    #declare Land = function { Noise(x * 1.5 + 3.1, y * 1.5, z * 1.5 + 7) * .7 + Grain(x * .8, y * .8 + 2, z * .8) * .45 }
    sphere { 0, 1 texture { function { Land(x, y, z) } texture_map {
      [.57 pigment { function { Land(x, y, z) } color_map { [.3 srgb <.03, .10, .24>] [.57 srgb <.10, .36, .52>] } } finish { diffuse .8 specular .3 roughness .03 }]
      [.575 pigment { function { Land(x, y, z) } color_map { [.57 srgb <.72, .62, .44>] [.60 srgb <.33, .43, .24>] [.68 srgb <.40, .38, .25>] [.78 srgb <.52, .42, .33>] [.86 srgb <.92, .95, 1>] } } normal { function { Land(x, y, z) } 2.2 } finish { diffuse .85 }] } } }
    Cities(Land, .58) Clouds(.46, 5) Air(srgb <.16, .52, 1>, 1.5)
    no_shadow rotate <8, -30, 0> * 0 scale 6.6 translate <5.6, -1.6, 200> }
  global_lights off }
// the star, and what it spills into the picture
disc { 0, z, 6 pigment { function { min(.999, exp(-pow(x * x + y * y, .5) * 2.6) * 1.25 + .22 * exp(-pow(x * x + y * y, .5) * .75)) * max(0, 1 - sqrt(x * x + y * y) / 6) } color_map { [0 srgbt <.6, .3, .15, 1>] [.1 srgbt <.85, .55, .3, .85>] [.4 srgbt <1, .8, .55, .35>] [.8 rgb 1] } }
  finish { emission .4 diffuse 0 } no_shadow no_reflection translate <-6.4, 4.0, 380> }
// the base: a platform of 12 x 12 with all that makes one
#declare UPRIGHT = transform { FACING inverse }
#declare Ground = texture { pigment { function { min(.999, Panels(x + .013, y + .371, z + .017, Chance(x + .013, y + 7.371, z + .017), .014) * (.62 + .7 * Wear(x * .6, y, z * .6)) + .05) }
  color_map { [0 srgb <.03, .05, .085>] [.055 srgb <.03, .05, .085>] [.065 srgb <.05, .085, .14>] [1 srgb <.10, .16, .245>] } scale .8 } finish { diffuse .7 } }
#macro House(L, H, Storeys, Skin)                 // a hall whose upper floors step back
  union { #local K = 0; #while (K < Storeys)
    #local S = K * .16;  #local Y = L.y + (H.y - L.y) * K / Storeys;  #local Z = L.y + (H.y - L.y) * (K + 1) / Storeys;
    object { Slab(<L.x + S, Y, L.z + S>, <H.x - S, Z, H.z - S>, .16, .04) #if (mod(K, 2)) texture { Hull } #else texture { Steel } #end }
    Windows(<L.x + S + .25, Y * .5 + Z * .5, L.z + S - .01>, <H.x - S - .25, Y * .5 + Z * .5, L.z + S - .01>, 9, .09) Windows(<H.x - S + .01, Y * .5 + Z * .5, L.z + S + .25>, <H.x - S + .01, Y * .5 + Z * .5, H.z - S - .25>, 9, .09)
    #local K = K + 1; #end
    object { Slab(<L.x + S + .2, H.y, L.z + S + .2>, <H.x - S - .2, H.y + .12, H.z - S - .2>, .12, .04) texture { Skin } } Clutter(<L.x + S + .3, H.y + .12, L.z + S + .3>, <H.x - S - .3, H.y + .12, H.z - S - .3>, 5, L.x * 7 + L.z) }
#end
#declare Base = union {
  object { Slab(<0, -.7, 0>, <12, 0, 12>, 2.2, .07) texture { Ground } } object { Slab(<1, -1.7, 1>, <11, -.7, 11>, 2.2, 0) texture { Steel } } object { Slab(<2.5, -3, 2.5>, <9.5, -1.7, 9.5>, 2, .1) texture { Dark } }
  #declare I = 0; #while (I < 7) union {          // buttresses and lamps on the sides that are seen
    object { Slab(<2.3 + I, -.95, -.14>, <2.6 + I, -.1, .3>, .05, .04) texture { Steel } } object { Slab(<11.7, -.95, 2.3 + I>, <12.14, -.1, 2.6 + I>, .05, .04) texture { Steel } }
    box { <2.75 + I, -.44, -.02>, <3.1 + I, -.33, .1> texture { Lamp(WARM) } } box { <11.9, -.44, 2.75 + I>, <12.02, -.33, 3.1 + I> texture { Lamp(WARM) } }
    box { <2.9 + I, -1.35, .96>, <3.3 + I, -1.25, 1.1> texture { Lamp(CYAN) } } box { <10.9, -1.35, 2.9 + I>, <11.04, -1.25, 3.3 + I> texture { Lamp(CYAN) } } } #declare I = I + 1; #end
  #declare P = array[8] { <2.3, .01, .2>, <9.7, .01, .2>, <11.8, .01, 2.3>, <11.8, .01, 9.7>, <9.7, .01, 11.8>, <2.3, .01, 11.8>, <.2, .01, 9.7>, <.2, .01, 2.3> };
  union { #declare I = 0; #while (I < 8) cylinder { P[I], P[mod(I + 1, 8)], .028 texture { Lamp(CYAN) } } #declare I = I + 1; #end }
  union {                                         // the tower in the middle
    House(<4.3, 0, 4.6>, <7.7, 1.1, 8.0>, 2, texture { Paint(NAVY) })
    object { Drum(<6, 1.1, 6.3>, 1.0, .3, 8, .05) texture { Steel } } object { Drum(<6, 1.4, 6.3>, .66, 2.0, 8, 0) texture { Steel } }
    #declare I = 0; #while (I < 8) union { object { Slab(<.56, 1.4, -.1>, <.92, 2.4, .1>, .03, .04) texture { Hull } } object { Slab(<.56, 2.3, -.08>, <.76, 3.4, .08>, .03, .03) texture { Hull } }
      #declare J = 0; #while (J < 7) box { <.6, 1.55 + J * .25, -.08>, <.625, 1.65 + J * .25, .08> texture { Lamp(WARM) } rotate y * 22.5 } #declare J = J + 1; #end rotate y * (45 * I + 22.5) translate <6, 0, 6.3> } #declare I = I + 1; #end
    object { Drum(<6, 3.4, 6.3>, .96, .16, 8, .05) texture { Steel } } WindowRing(<6, 3.56, 6.3>, .92, .24, 8, 40) object { Drum(<6, 3.8, 6.3>, 1.12, .18, 8, .08) texture { Hull } } object { Drum(<6, 3.98, 6.3>, .76, .14, 8, .05) texture { Paint(NAVY) } }
    object { Drum(<6, 4.12, 6.3>, .5, .05, 16, 0) texture { Lamp(CYAN) } } sphere { 0, .44 scale <1, .7, 1> translate <6, 4.16, 6.3> texture { Hull } } Antenna(<5.4, 3.98, 6.7>, 1.1) Antenna(<5.8, 3.98, 7.0>, .7)
  }
  union { Hall(<4.2, 0, 1.5>, <6.7, 1.35, 3.9>) Wash(<5.4, .8, 2.3>, WARM, .5, .8) Ship(<5.45, .2, 1.3>, .85, 0, texture { Paint(NAVY) }) }
  union { #declare I = 0; #while (I < 4) Tank(<8.6 + .9 * mod(I, 2), 0, 3.1 + .9 * int(I / 2)>, .4, 1.6, Hull) #declare I = I + 1; #end House(<8.2, 0, 1.4>, <10, .8, 2.4>, 1, texture { Paint(GOLD * .55) }) }
  union { Rock(<2.2, .1, 6.3>, 1.05, 4, 30) object { Lattice(<2.2, 0, 6.3>, .72, .2, 1.9, 4, .03) texture { Paint(GOLD) } } object { Slab(<1.9, 1.9, 6.0>, <2.5, 2.2, 6.6>, .12, .04) texture { Hull } } }
  union { object { Drum(<2.4, 0, 3.3>, .95, .3, 10, .04) texture { Steel } } #declare ACCENT = srgb <.12, .50, 1>; Crystal(<2.4, .25, 3.3>, 2.6, 3) Wash(<2.9, 1.2, 2.4>, ACCENT, .5, .6) #declare ACCENT = CYAN; }
  House(<8.5, 0, 5.8>, <10.6, 1.5, 8.0>, 3, texture { Paint(srgb <.52, .12, .11>) }) Turret(<9.5, 1.6, 6.9>, .7, 20, 2)
  House(<4.6, 0, 9.0>, <7.4, 1.3, 10.8>, 2, texture { Paint(srgb <.14, .40, .30>) }) Dish(<2.6, 0, 9.2>, 1.0, 20)
  Turret(<3.1, 0, 1.1>, .5, 10, 2) Turret(<10.9, 0, 9.2>, .5, -70, 2) Turret(<9.4, 0, 10.6>, .5, -40, 2) Pad(<7.6, 0, .9>, .55) Pad(<8.6, 0, 9.2>, .8) Crane(<7.4, 0, 3.0>, 1.4, 1.1, 40)
  translate <-6, 0, -6> }
object { Base transform UPRIGHT scale .56 translate <-2.75, -.55, 0> }
// ships on their way
#macro Flown(M, S, Angle, Skin)
  union {
    Ship(<0, 0, 0>, 1, 0, texture { Paint(Skin) })
    #local K = -1; #while (K < 2) cone { <.3 * K, .13, .95>, .10, <.3 * K, .13, 2.6>, .01 pigment { gradient z color_map { [0 rgbt <.45, .9, 1, .0>] [.3 rgbt <.1, .5, 1, .35>] [1 rgbt <.02, .2, 1, 1>] } scale 1.7 translate z * .93 } finish { emission .6 diffuse 0 } no_shadow } #local K = K + 2; #end
    scale S rotate y * Angle transform UPRIGHT translate M }
#end
Flown(<2.9, 1.7, -5>, .62, 128, NAVY) Flown(<4.1, 2.5, -5>, .44, 128, NAVY) Flown(<4.3, 1.0, -5>, .44, 128, GOLD * .7)
Flown(<5.9, 3.1, -5>, .26, 126, NAVY) Flown(<6.2, 1.9, -5>, .26, 126, NAVY) Flown(<-6.9, -3.9, -9>, .8, 118, NAVY) Flown(<-5.3, -4.45, -9>, .55, 118, GOLD * .7)
