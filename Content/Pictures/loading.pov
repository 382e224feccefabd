// What lies behind the ships of the loading screen: the edge of a world, and its star
#include "space.inc"
#include "sky.inc"
#include "kit.inc"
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
  finish { emission .4 diffuse 0 } no_shadow no_reflection translate <-2.1, 5.1, 380> }
