// A gas giant; LOOK 0 amber, 1 blue, 2 violet
#include "space.inc"
#declare Bands = array[3] {
  color_map { [0 srgb <.74, .50, .30>] [.10 srgb <.92, .76, .54>] [.2 srgb <.58, .30, .18>] [.27 srgb <.84, .62, .40>] [.42 srgb <.97, .88, .72>] [.5 srgb <.70, .40, .24>] [.56 srgb <.46, .22, .16>] [.66 srgb <.86, .64, .42>] [.8 srgb <.95, .82, .62>] [.9 srgb <.62, .36, .24>] [1 srgb <.74, .50, .30>] }
  color_map { [0 srgb <.20, .42, .62>] [.12 srgb <.42, .70, .84>] [.22 srgb <.12, .28, .50>] [.3 srgb <.34, .60, .78>] [.42 srgb <.78, .92, .96>] [.5 srgb <.24, .46, .68>] [.58 srgb <.10, .22, .44>] [.68 srgb <.36, .62, .80>] [.8 srgb <.66, .86, .92>] [.9 srgb <.16, .36, .58>] [1 srgb <.20, .42, .62>] }
  color_map { [0 srgb <.44, .26, .52>] [.12 srgb <.72, .50, .74>] [.22 srgb <.28, .14, .38>] [.3 srgb <.62, .38, .62>] [.42 srgb <.92, .78, .86>] [.5 srgb <.50, .26, .50>] [.58 srgb <.24, .12, .34>] [.68 srgb <.66, .42, .66>] [.8 srgb <.86, .68, .82>] [.9 srgb <.38, .20, .46>] [1 srgb <.44, .26, .52>] } };
#declare Rim = array[3] { srgb <1, .62, .28>, srgb <.35, .75, 1>, srgb <.85, .45, 1> };
View(1.25) Sunlight()
#declare Flow = function { y * 4.2 + .34 * Noise(x * 2.2, y * 9, z * 2.2) + .09 * Noise(x * 6, y * 22, z * 6 + 4) + .55 * exp(-(pow((x - .22) * 3.2, 2) + pow((y + .33) * 7, 2))) }
union {
  sphere { 0, 1 pigment { function { Clamp(mod(Flow(x, y, z) + 20, 3) / 3) } color_map { Bands[LOOK] } }
    finish { diffuse .62 } }
  #if (!MAP) disc { 0, y, 2.05, 1.28 pigment { function { Clamp(Grain(sqrt(x * x + z * z) * 1.7, 3, 0) * 1.5 - .3) * Clamp((sqrt(x * x + z * z) - 1.28) * 12) * Clamp((2.05 - sqrt(x * x + z * z)) * 7) } color_map { [0 rgbt <.9, .8, .7, 1>] [1 rgbt <.95, .86, .74, .12>] } }
    finish { diffuse .5 emission .09 } } #end
  rotate x * -17 rotate z * 14 }
Air(Rim[LOOK], .7)
