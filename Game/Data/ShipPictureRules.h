// How the pictures of ships are drawn when content is built, and how the game reads them.
#pragma once

namespace qd::ShipPictureRules {

// The number of pictures of each ship. In the first one the ship flies to the right, and each next one turns it
// further.
constexpr int HEADINGS = 32;
constexpr float PIXELS_A_UNIT = 11;  // how many pixels one unit of the model has; a model is about ten units long
constexpr float TILT = 135;          // turns the deck of the model towards the camera, which looks down at 45 degrees
constexpr float FLATNESS = 0.70710678f;  // the height that the ship's plane has on the picture, divided by its depth

}  // namespace qd::ShipPictureRules
