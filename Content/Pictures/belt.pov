// Dust and gravel of the ring around a world, all the way round: x runs along it and meets its beginning, y from the world outwards
#include "space.inc"
camera { orthographic location -z * 5 direction z right x * 2 * pi up y }
#declare Around = function(a, b, s, r) { Grain(cos(a) * r + 4, b * s, sin(a) * r) }
#declare Bands = function { Clamp(Grain(1, y * 2.6 + .4, 3) * 1.8 - .5) * (.4 + 1.1 * Around(x, y, 9, 1.1)) }
#declare Gravel = function(a, b, s, r) { pow(Clamp(1 - Spots(cos(a) * s, b * s * .16, sin(a) * s) / r), 2) }
#declare Edge = function { Clamp((.5 - abs(y)) * 7) }
plane { z, 0 pigment { average pigment_map {
  [1 function { Clamp(Edge(x, y, 0) * Bands(x, y, 0)) } color_map { [0 rgb 0] [.45 srgb <.09, .10, .24> * 4] [1 srgb <.30, .32, .58> * 4] }]
  [1 function { Clamp(Edge(x, y, 0) * (.2 + Bands(x, y, 0)) * (Gravel(x, y, 40, .05) + .6 * Gravel(x + 2, y, 90, .06))) } color_map { [0 rgb 0] [1 srgb <.7, .8, .9> * 4] }] } } finish { emission .25 diffuse 0 } }
