// A plan: a sheet of blue film with a ship drawn on it
#include "kit.inc"
#include "parts.inc"
#declare ACCENT = CYAN;
Icon(1.3)
#declare Film = texture { pigment { function { select(min(mod(x * 5 + 50, 1), mod(z * 5 + 50, 1)) - .07, .99, .01) } color_map { [0 srgb <.03, .20, .50>] [1 srgb <.16, .46, .80>] } } finish { diffuse .8 } }
#declare Line = texture { pigment { srgb <.9, .98, 1> } finish { emission .22 diffuse .3 } }
#macro Stroke(P, N) #local I = 0; #while (I < N) cylinder { P[I], P[mod(I + 1, N)], .022 } sphere { P[I], .022 } #local I = I + 1; #end #end
union {
  box { <-.86, -.03, -1.0>, <.86, 0, .92> texture { Film } }
  #declare I = 0; #while (I < 2) union { cylinder { <-.9, .07, 0>, <.9, .07, 0>, .13 texture { Film } } cylinder { <-1.02, .07, 0>, <-.9, .07, 0>, .15 texture { Hull } } cylinder { <.9, .07, 0>, <1.02, .07, 0>, .15 texture { Hull } } translate z * (I ? .95 : -1.02) } #declare I = I + 1; #end
  #declare P = array[10] { <0, .02, .72>, <.16, .02, .3>, <.2, .02, -.1>, <.66, .02, -.45>, <.66, .02, -.62>, <.14, .02, -.5>, <-.14, .02, -.5>, <-.66, .02, -.62>, <-.66, .02, -.45>, <-.2, .02, -.1> };
  #declare Q = array[11] { P[0], P[1], P[2], P[3], P[4], P[5], P[6], P[7], P[8], P[9], <-.16, .02, .3> };
  union { Stroke(Q, 11) cylinder { <0, .02, .45>, <0, .02, -.4>, .014 } torus { .1, .014 translate <0, .02, .12> } texture { Line } }
  rotate y * -22 rotate x * -34 rotate y * -20 }
