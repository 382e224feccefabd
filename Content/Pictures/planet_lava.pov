// A young world whose crust glows in its cracks; LOOK 0 orange, 1 green
#include "space.inc"
View(1.25) Sunlight()
#declare Cracks = function { Clamp(1 - Cells(x * 2.1 + .5 * Noise(x * 3, y * 3, z * 3), y * 2.1 + .4 * Noise(x * 3 + 5, y * 3, z * 3), z * 2.1) * 9) + .5 * Clamp(1 - Cells(x * 5.2 + .4 * Noise(x * 5, y * 5, z * 5), y * 5.2, z * 5.2) * 9) }
#declare Heat = function { Clamp(Cracks(x, y, z) * (.25 + 1.1 * Noise(x * 1.5 + 3, y * 1.5, z * 1.5)) + Clamp(Noise(x * 1.2, y * 1.2, z * 1.2 + 8) * 3 - 1.9)) }
#declare Fires = array[2] { color_map { [.12 srgbt <.5, .05, 0, 1>] [.3 srgbt <.9, .12, .0, .35>] [.55 srgb <1, .42, .05>] [.85 srgb <1, .85, .4>] } color_map { [.12 srgbt <.05, .3, 0, 1>] [.3 srgbt <.15, .7, .0, .35>] [.55 srgb <.45, 1, .10>] [.85 srgb <.85, 1, .6>] } };
#if (!GLOW) sphere { 0, 1 texture { pigment { function { Clamp(Grain(x * 1.2, y * 1.2, z * 1.2)) } color_map { [.3 srgb <.07, .06, .07>] [.55 srgb <.20, .16, .15>] [.8 srgb <.40, .33, .30>] } } normal { function { Grain(x * 1.2, y * 1.2, z * 1.2) - Cracks(x, y, z) * .2 } 2 } finish { diffuse .85 } } } #end
sphere { 0, (MAP ? .995 : 1.002) pigment { function { Heat(x, y, z) } color_map { Fires[LOOK] } } finish { emission .42 diffuse 0 } no_shadow }
#declare Rim = array[2] { srgb <1, .36, .10>, srgb <.45, 1, .20> };
Air(Rim[LOOK], 1.1)
