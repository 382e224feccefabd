// Zynthium: blue crystals
#include "kit.inc"
#include "parts.inc"
#declare ACCENT = srgb <.10, .55, 1>;
Icon(1.3)
Crystal(<0, -.85, 0>, 3.1, 3)
Rock(<0, -1.0, 0>, .6, 5, 24)
