// Chevrons of rank
#include "kit.inc"
#include "parts.inc"
Icon(1.25)
#declare Half = array[4] { <0, 0, .0>, <0, 0, .42>, <.85, 0, -.2>, <.85, 0, -.62> };
#declare Mirror = array[4] { <0, 0, .42>, <0, 0, 0>, <-.85, 0, -.62>, <-.85, 0, -.2> };
union {
  #declare I = 0; #while (I < 3) union { object { Plate(Half, 4, 0, .24, .07) } object { Plate(Mirror, 4, 0, .24, .07) } translate z * (.5 - .52 * I)
    texture { #if (I = 0) Lamp(CYAN * .8) #else pigment { srgb <.80, .90, 1> } finish { Sheen } #end } } #declare I = I + 1; #end
  rotate x * -90 rotate y * -18 transform FACING }
