// An alliance's crest, wings on both sides. LOOK: which of them
#include "kit.inc"
#include "parts.inc"
#ifndef (LOOK) #declare LOOK = 2; #end
#declare Accents = array[8] { srgb <.30, .62, 1>, srgb <1, .42, .70>, srgb <.18, .85, .69>, srgb <.55, .92, .25>, srgb <1, .76, .22>, srgb <1, .50, .12>, srgb <.62, .38, 1>, srgb <1, .26, .24> };
#declare Deeps = array[8] { srgb <.05, .16, .38>, srgb <.34, .08, .22>, srgb <.05, .30, .30>, srgb <.12, .28, .04>, srgb <.30, .20, .03>, srgb <.34, .14, .03>, srgb <.18, .09, .36>, srgb <.34, .05, .08> };
// The feathers of a wing: how many, how the highest stands, how far the next one is turned, how broad they are, and how much shorter each is
#declare Feathers = array[8] { 6, 4, 5, 3, 3, 2, 7, 4 };  #declare Highest = array[8] { 40, 24, 33, 30, 37, 24, 43, 10 };  #declare Apart = array[8] { 13, 19, 17, 34, 27, 44, 15.5, 14 };
#declare Broad = array[8] { .8, 1.5, 1.1, 2.3, 1.9, 2.9, .72, 1.35 };  #declare Shorter = array[8] { .09, .03, .10, .05, .16, .04, .03, .14 };
#declare ACCENT = Accents[LOOK];  #declare Deep = Deeps[LOOK];
camera { orthographic location (y - AWAY) * 40 direction AWAY - y right RIGHT * 4.4 up (AWAY + y) / sqrt(2) * 3.3 }
#declare Outer = array[9] { <0, 0, -1.42>, <-.62, 0, -.98>, <-1.0, 0, -.30>, <-1.06, 0, .78>, <-.62, 0, 1.0>, <.62, 0, 1.0>, <1.06, 0, .78>, <1.0, 0, -.30>, <.62, 0, -.98> };
#macro Layer(K, Low, High, V) #local L = array[9]; #local I = 0; #while (I < 9) #local L[I] = Outer[I] * K; #local I = I + 1; #end Plate(L, 9, Low, High, V) #end
#declare Feather = array[5] { <0, 0, -.15>, <-1.25, 0, -.10>, <-1.52, 0, .15>, <-1.2, 0, .19>, <0, 0, .15> };
#declare Vane = array[4] { <-.45, 0, -.045>, <-1.16, 0, .0>, <-1.24, 0, .09>, <-.45, 0, .06> };
#declare Kite = array[4] { <0, 0, 0>, <-.2, 0, .28>, <0, 0, .78>, <.2, 0, .28> };
#declare Wing = union { #declare I = 0; #while (I < Feathers[LOOK])
    union { object { Plate(Feather, 5, 0, .16, .05) texture { #if (mod(I, 2)) Steel #else Hull #end } } object { Plate(Vane, 4, .14, .175, 0) texture { #if (mod(I, 2)) Paint(Deep * 2) #else Lamp(ACCENT * .9) #end } }
      scale <1.0 - Shorter[LOOK] * I, 1, Broad[LOOK]> rotate y * (Highest[LOOK] - Apart[LOOK] * I) translate <-.5, -.30 + .03 * I, .36 - .20 * I> }
    #declare I = I + 1; #end }
union {
  object { Wing } object { Wing scale <-1, 1, 1> }
  object { Layer(1.0, -.3, .12, .1) texture { Hull } } object { Layer(.87, .1, .16, 0) texture { Lamp(ACCENT) } } object { Layer(.82, .1, .24, .06) texture { Steel } }
  object { Layer(.70, .2, .27, .03) texture { Paint(Deep) } }
  #declare I = 0; #while (I < 5) object { Plate(Kite, 4, .1, .36, .1) rotate y * 72 * I scale <.42, 1, .42> translate <0, .06, 1.02> texture { pigment { srgb <.85, .95, 1> } finish { Sheen } } } #declare I = I + 1; #end
  rotate x * -90 rotate y * -12 transform FACING translate (AWAY + y) * .1 }
