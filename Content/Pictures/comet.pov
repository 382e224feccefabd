// A comet; LOOK 0 ice, 1 blood amber
#include "space.inc"
#include "parts.inc"
View(1.2)
#declare Tails = array[2] { srgb <.30, .75, 1>, srgb <1, .26, .08> };
#declare Puff = function { pattern { bozo scale .5 warp { turbulence .6 octaves 6 omega .55 } } }
#declare Along = function { (x + y) * .7071 + .52 }  #declare Across = function { (x - y) * .7071 }
#declare Tail = function { select(Along(x, y, 0), exp(-(pow(Across(x, y, 0), 2) + pow(Along(x, y, 0), 2)) * 11), exp(-pow(Across(x, y, 0) / (.24 + .20 * Along(x, y, 0)), 2)) * Clamp(1 - Along(x, y, 0) / 1.62)) * (.45 + .85 * Puff(Across(x, y, 0) * 5, Along(x, y, 0) * .7, LOOK)) }
disc { z * .8, z, 1.19 pigment { function { Clamp(Tail(x, y, z) * Clamp((1.17 - sqrt(x * x + y * y)) * 8)) } color_map { [0 Tails[LOOK] * .4 transmit 1] [.3 Tails[LOOK] transmit .55] [.7 Tails[LOOK] * .7 + <.25, .25, .25> transmit .1] [1 rgb 1] } } finish { emission .42 diffuse 0 } }
light_source { SUN * 90, rgb .7 parallel point_at 0 }
union { Rock(0, .34, 5, 40) translate <-.39, -.39, -.4> }
