// A temporal shard: a splinter held by two rings
#include "kit.inc"
#include "parts.inc"
#declare ACCENT = srgb <1, .30, .66>;
Icon(1.2)
#declare Glass = texture { pigment { gradient y color_map { [0 srgb <.42, .05, .35>] [.5 srgb <1, .30, .66>] [1 srgb <1, .85, .95>] } scale 2.2 translate -y * 1.1 } finish { emission .17 diffuse .5 specular 1 roughness .01 reflection { .05, .3 } } }
#macro Splinter(H, R, N) mesh { #local I = 0; #while (I < N) #local A = vrotate(x * R * (1 + .35 * mod(I, 2)), y * 360 * I / N); #local B = vrotate(x * R * (1 + .35 * mod(I + 1, 2)), y * 360 * (I + 1) / N); triangle { -y * H, A, B } triangle { y * H, A, B } #local I = I + 1; #end texture { Glass } } #end
union { Splinter(1.1, .32, 6) rotate z * -14 rotate y * -30 }
union { Splinter(.42, .12, 5) rotate z * 20 translate -RIGHT * .62 - y * .42 } union { Splinter(.36, .10, 5) rotate z * -30 translate RIGHT * .66 + y * .45 }
difference { torus { .78, .06 } plane { vrotate(x, y * 40), -.3 } rotate <20, 0, 16> texture { Chrome } } torus { .62, .022 rotate <-24, 0, -20> texture { Lamp(ACCENT) } }
