// How the pictures of ships are drawn when content is built, and how the game reads them.
#pragma once

namespace qd::ShipPictureRules {

// all the way round; the first one flies to the right, then as angles grow
constexpr int HEADINGS = 32;
constexpr float PIXELS_A_UNIT = 11;      // of the model, which is some ten units long
constexpr float TILT = 135;              // turns a model's deck to the eye, 45 degrees from above
constexpr float FLATNESS = 0.70710678f;  // how high its plane seems

}  // namespace qd::ShipPictureRules
