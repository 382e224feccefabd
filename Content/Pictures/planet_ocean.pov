// A world with seas, clouds and cities; LOOK 0 temperate, 1 warm, 2 violet, 3 swamp
#include "space.inc"
View(1.25) Sunlight()
#declare Deep = array[4] { srgb <.03, .10, .24>, srgb <.02, .16, .22>, srgb <.10, .05, .24>, srgb <.05, .13, .10> };
#declare Shallow = array[4] { srgb <.10, .36, .52>, srgb <.10, .50, .52>, srgb <.32, .20, .56>, srgb <.20, .36, .18> };
#declare Ground = array[4] {
  color_map { [.57 srgb <.72, .62, .44>] [.60 srgb <.33, .43, .24>] [.68 srgb <.40, .38, .25>] [.78 srgb <.52, .42, .33>] [.86 srgb <.92, .95, 1>] }
  color_map { [.57 srgb <.90, .78, .50>] [.61 srgb <.70, .50, .26>] [.70 srgb <.62, .36, .20>] [.80 srgb <.48, .26, .18>] [.90 srgb <.90, .80, .70>] }
  color_map { [.57 srgb <.80, .62, .78>] [.60 srgb <.52, .26, .46>] [.68 srgb <.38, .20, .42>] [.78 srgb <.56, .40, .60>] [.86 srgb <.95, .90, 1>] }
  color_map { [.57 srgb <.56, .54, .30>] [.60 srgb <.26, .36, .14>] [.70 srgb <.20, .28, .12>] [.80 srgb <.38, .36, .24>] [.90 srgb <.66, .66, .56>] } };
#declare Rim = array[4] { srgb <.16, .52, 1>, srgb <.95, .70, .40>, srgb <.70, .40, 1>, srgb <.50, .90, .45> };
#declare Land = function { Noise(x * 1.5 + 3.1 + LOOK * 4, y * 1.5, z * 1.5 + 7) * .7 + Grain(x * .8, y * .8 + 2 + LOOK, z * .8) * .45 }
#declare Height = function { Land(x, y, z) + max(0, abs(y) - .72) * 1.1 }
sphere { 0, 1 texture { function { Height(x, y, z) } texture_map {
  [.57 pigment { function { Height(x, y, z) } color_map { [.3 Deep[LOOK]] [.57 Shallow[LOOK]] } } finish { diffuse .8 specular (MAP ? 0 : .3) roughness .03 }]
  [.575 pigment { function { Height(x, y, z) } color_map { Ground[LOOK] } } normal { function { Height(x, y, z) } 2.2 } finish { diffuse .85 }] } } }
Cities(Land, .58)
Clouds(.42, 5 + LOOK)
Air(Rim[LOOK], 1.5)
