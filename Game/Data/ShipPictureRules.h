// How the pictures of ships are drawn when content is built, and how the game reads them.
#pragma once

namespace qd::ShipPictureRules {

// The number of pictures of each ship, which show it from different sides. In the first one the ship flies to the
// right.
constexpr int HEADINGS = 32;
constexpr float PIXELS_A_UNIT = 11;  // how many pixels one unit of the model has
// The model is turned about its x axis by this many degrees. The camera then sees its deck from above, at an angle of
// 45 degrees.
constexpr float TILT = 135;
// The camera looks down at 45 degrees, so a circle on the ground looks like an ellipse. This is the ellipse's height
// divided by its width.
constexpr float FLATNESS = 0.70710678f;

}  // namespace qd::ShipPictureRules
