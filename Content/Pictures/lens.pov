// A focus lens for beam weapons: two glasses in a barrel on a mount
#include "kit.inc"
#include "parts.inc"
Icon(1.25)
#macro Glass(Z, R) sphere { 0, 1 scale <R, R, R * .34> translate z * Z no_shadow pigment { function { min(.999, sqrt(x * x + y * y) / R * .9) }
  color_map { [0 srgb <.95, 1, 1>] [.3 srgb <.55, .92, 1>] [.7 srgb <.08, .42, .85>] [1 srgb <.02, .12, .42>] } } finish { emission .3 diffuse .1 specular .9 roughness .01 } } #end
union {
  Glass(-.34, .72) torus { .8, .13 rotate x * 90 translate -z * .34 texture { Hull } } torus { .68, .03 rotate x * 90 translate -z * .48 texture { Lamp(ACCENT) } }
  cylinder { -z * .3, z * .75, .72 texture { Steel } } torus { .72, .09 rotate x * 90 translate z * .2 texture { Paint(PAINT) } } torus { .7, .12 rotate x * 90 translate z * .72 texture { Hull } }
  #declare I = 0; #while (I < 6) object { Slab(<-.1, .74, -.52>, <.1, .98, .8>, .03, .04) rotate z * (60 * I + 30) texture { Paint(PAINT) } } #declare I = I + 1; #end
  object { Slab(<-.52, -1.2, -.3>, <.52, -.86, .62>, .1, .06) texture { Steel } } box { <-.3, -1.08, -.31>, <.3, -1.02, -.29> texture { Lamp(ACCENT) } }
  rotate y * -32 rotate x * 6 transform FACING }
