// Stars and clouds around the world; LOOK 0 blue, 1 violet, 2 amber, 3 green, 4 red, 5 dark. Its left and right ends meet
#include "space.inc"
camera { orthographic location -z * 5 direction z right x * 2 * pi up y * 2 * pi * image_height / image_width }
// the width is one turn around a cylinder in the noise
#declare Fold = function { pattern { bozo warp { turbulence .8 octaves 8 lambda 2 omega .55 } } }
#declare Thread = function { pattern { wrinkles warp { turbulence .5 octaves 6 lambda 2.2 omega .5 } } }
#declare A = function(a, b, s) { Fold(cos(a) * s + 3 + LOOK * 6, b * s + 1, sin(a) * s + s) }
#declare R = function(a, b, s) { Thread(cos(a) * s + LOOK * 6, b * s + 8, sin(a) * s + s) }
#declare Band = function { exp(-pow((y - .5 * sin(x + .8) - .15) * 1.05, 2)) }                         // where the clouds gather
#declare Dust = function { Clamp(R(x + 1, y + 3, 1.3) * 2.2 - .75) }
#declare Cloud = function { Clamp((A(x, y, .8) * .8 + A(x + 2, y, 2.1) * .35 + .28 * R(x, y, 2.4) - .46) * .8 * (.25 + Band(x, y, 0)) * (1.15 - .8 * Dust(x, y, 0))) }
#declare Veil = function { Clamp((A(x + 1.35, y + 4, 1.0) * 1.05 - .36) * (.2 + Band(x, y + .35, 0)) * (1.1 - .6 * Dust(x, y, 0))) }
#declare Star = function(a, b, s, r) { pow(Clamp(1 - Spots(cos(a) * s, b * s, sin(a) * s) / r / s), 2) * pow(Clamp(Fold(cos(a) * s * 1.7, b * s * 1.7, sin(a) * s * 1.7) * 3 - 1.75), 2) }
// low, middle and bright parts of the clouds, then those of the veil before them
#declare Tints = array[6] {
  color_map { [0 srgb <.06, .10, .17> * 3] [.35 srgb <.07, .19, .31> * 3] [.7 srgb <.11, .36, .50> * 3] [1 srgb <.30, .62, .74> * 3] }
  color_map { [0 srgb <.08, .06, .16> * 3] [.35 srgb <.19, .10, .33> * 3] [.7 srgb <.40, .18, .52> * 3] [1 srgb <.74, .44, .76> * 3] }
  color_map { [0 srgb <.09, .07, .08> * 3] [.35 srgb <.26, .14, .09> * 3] [.7 srgb <.54, .30, .12> * 3] [1 srgb <.82, .60, .30> * 3] }
  color_map { [0 srgb <.04, .10, .11> * 3] [.35 srgb <.05, .22, .19> * 3] [.7 srgb <.13, .44, .32> * 3] [1 srgb <.46, .76, .52> * 3] }
  color_map { [0 srgb <.09, .05, .09> * 3] [.35 srgb <.28, .08, .11> * 3] [.7 srgb <.58, .17, .14> * 3] [1 srgb <.86, .48, .34> * 3] }
  color_map { [0 srgb <.04, .05, .09> * 3] [.35 srgb <.06, .09, .16> * 3] [.7 srgb <.14, .19, .30> * 3] [1 srgb <.38, .46, .60> * 3] } };
#declare Veils = array[6] {
  color_map { [0 rgb 0] [.5 srgb <.20, .12, .29> * 3] [1 srgb <.52, .27, .38> * 3] }
  color_map { [0 rgb 0] [.5 srgb <.05, .18, .36> * 3] [1 srgb <.18, .50, .66> * 3] }
  color_map { [0 rgb 0] [.5 srgb <.09, .16, .26> * 3] [1 srgb <.28, .46, .52> * 3] }
  color_map { [0 rgb 0] [.5 srgb <.09, .14, .34> * 3] [1 srgb <.26, .36, .66> * 3] }
  color_map { [0 rgb 0] [.5 srgb <.16, .09, .32> * 3] [1 srgb <.48, .24, .58> * 3] }
  color_map { [0 rgb 0] [.5 srgb <.10, .07, .16> * 3] [1 srgb <.28, .20, .34> * 3] } };
plane { z, 0 pigment { average pigment_map {
  [1 function { Cloud(x, y, z) } color_map { Tints[LOOK] }]
  [1 function { Veil(x, y, z) } color_map { Veils[LOOK] }]
  [1 function { Star(x, y + LOOK, 12, .006) + Star(x + 1, y + 5, 21, .0045) + Star(x + 2, y + 9 + LOOK, 4, .009) } color_map { [0 rgb 0] [1 srgb <.85, .94, 1> * 8] }] } } finish { emission .15 diffuse 0 } }
