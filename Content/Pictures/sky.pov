// Stars and clouds around the world, as a band whose ends meet; LOOK 0 to 5
#include "space.inc"
#include "sky.inc"
camera { orthographic location -z * 5 direction z right x * 2 * pi up y * 2 * pi * image_height / image_width }
plane { z, 0 texture { Sky } }
