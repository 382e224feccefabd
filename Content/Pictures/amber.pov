// Amber: a drop of light in resin
#include "kit.inc"
#include "parts.inc"
#declare ACCENT = srgb <1, .45, .05>;
Icon(1.2)
#declare Resin = texture { pigment { function { min(.999, .35 + .4 * Wear(x, y, z) + .35 * y) } color_map { [0 srgb <.45, .10, .01>] [.45 srgb <1, .42, .04>] [.8 srgb <1, .72, .22>] [1 srgb <1, .92, .6>] } } finish { emission .16 diffuse .55 specular 1 roughness .012 reflection { .05, .35 } } }
#macro Gem(R, H, N)                               // a cut stone, its table up
  mesh { #local I = 0; #while (I < N)
      #local A = vrotate(x * R, y * 360 * I / N); #local B = vrotate(x * R, y * 360 * (I + 1) / N);
      triangle { y * -H, A, B } triangle { A, B, B * .62 + y * H * .42 } triangle { A, B * .62 + y * H * .42, A * .62 + y * H * .42 } triangle { A * .62 + y * H * .42, B * .62 + y * H * .42, y * H * .46 }
      #local I = I + 1; #end texture { Resin } }
#end
union { Gem(.95, 1.1, 8) rotate x * 14 rotate z * -18 translate y * .12 }
union { Gem(.36, .42, 7) rotate z * 30 translate -RIGHT * .78 - y * .45 - AWAY * .3 }
union { Gem(.28, .34, 6) rotate z * -30 translate RIGHT * .82 - y * .40 - AWAY * .3 }
sphere { y * .45, .12 texture { Lamp(srgb <1, .85, .45>) } }
