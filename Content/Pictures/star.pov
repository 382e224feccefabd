// A star; LOOK 0 yellow, 1 blue, 2 red, 3 white
#include "space.inc"
View(2.1)
#declare Fire = array[4] { color_map { [0 srgb <.95, .28, .05>] [.4 srgb <1, .60, .18>] [.8 srgb <1, .88, .55>] [1 rgb 1] } color_map { [0 srgb <.08, .35, .95>] [.4 srgb <.25, .65, 1>] [.8 srgb <.70, .92, 1>] [1 rgb 1] } color_map { [0 srgb <.60, .05, .02>] [.4 srgb <.95, .20, .08>] [.8 srgb <1, .55, .25>] [1 srgb <1, .9, .7>] } color_map { [0 srgb <.75, .62, .48>] [.4 srgb <.95, .88, .78>] [.8 rgb 1] [1 rgb 1] } };
#declare Glow = array[4] { color_map { [0 rgbt <1, .04, 0, 1>] [.3 rgbt <1, .08, .005, .65>] [1 rgbt <1, .36, .06, 0>] } color_map { [0 rgbt <.0, .1, 1, 1>] [.3 rgbt <.01, .16, 1, .65>] [1 rgbt <.15, .55, 1, 0>] } color_map { [0 rgbt <1, .0, 0, 1>] [.3 rgbt <1, .02, .005, .65>] [1 rgbt <1, .14, .03, 0>] } color_map { [0 rgbt <.7, .5, .3, 1>] [.3 rgbt <.9, .7, .45, .65>] [1 rgbt <1, .9, .75, 0>] } };
sphere { 0, 1 pigment { function { Clamp(Grain(x * .9, y * .9, z * .9) * .75 + Cells(x * 7, y * 7, z * 7) * .5 - pow(1 - Clamp(-z), 3) * .45) } color_map { Fire[LOOK] } } finish { emission .5 diffuse 0 } }
#declare Far = function { sqrt(x * x + y * y) }
#declare Rays = function { .55 + .9 * Noise(x / Far(x, y, 0) * 2.6, y / Far(x, y, 0) * 2.6, Far(x, y, 0) * .7) }
#if (!MAP) disc { z, -z, 2.1 pigment { function { Clamp(exp(-(Far(x, y, 0) - 1) * 4.2 / Rays(x, y, 0)) * Clamp((2.08 - Far(x, y, 0)) * 1.5)) } color_map { Glow[LOOK] } } finish { emission .42 diffuse 0 } } #end
