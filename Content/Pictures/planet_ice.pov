// A world of ice; LOOK 0 blue, 1 green
#include "space.inc"
View(1.25) Sunlight()
#declare Cracks = function { Clamp(1 - Cells(x * 2.4 + .3 * Noise(x * 3, y * 3, z * 3), y * 2.4, z * 2.4 + .3 * Noise(x * 3, y * 3 + 5, z * 3)) * 9) * .8 + .2 * Clamp(1 - Cells(x * 7, y * 7, z * 7) * 8) }
#declare Ice = array[2] { color_map { [0 srgb <.10, .36, .58>] [.25 srgb <.33, .62, .80>] [.45 srgb <.62, .83, .93>] [.7 srgb <.88, .96, 1>] [1 rgb 1] } color_map { [0 srgb <.06, .40, .36>] [.25 srgb <.26, .64, .56>] [.45 srgb <.60, .86, .78>] [.7 srgb <.88, 1, .95>] [1 rgb 1] } };
sphere { 0, 1 texture {
  pigment { function { Clamp(Noise(x * 1.7 + 9, y * 2.4, z * 1.7) * .6 + Grain(x, y, z) * .5 - Cracks(x, y, z) * .55) } color_map { Ice[LOOK] } }
  normal { function { Noise(x * 3, y * 3, z * 3) * .3 - Cracks(x, y, z) * .05 } .7 } finish { diffuse .75 specular (MAP ? 0 : .2) roughness .05 } } }
Clouds(.22, 11)
#declare Rim = array[2] { srgb <.36, .76, 1>, srgb <.30, 1, .80> };
Air(Rim[LOOK], 1.3)
