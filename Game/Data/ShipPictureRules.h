// How the pictures of ships are drawn when content is built, and how the game reads them.
#pragma once

namespace qd::ShipPictureRules {

// The number of pictures of a ship. On the first one it flies to the right, on each next one at a larger angle.
constexpr int HEADINGS = 32;
constexpr float PIXELS_A_UNIT = 11;      // of the model, which is some ten units long
constexpr float TILT = 135;              // turns a model's deck to the eye, 45 degrees from above
constexpr float FLATNESS = 0.70710678f;  // how high the ship's plane looks from there, as a part of its depth

}  // namespace qd::ShipPictureRules
