// Pictures that the tests draw, beside those that somebody has looked at.
#pragma once
#include "Platform/Graphics/Window.h"

namespace qd {

// An off-screen window of this size; the same one for all tests of a program. Fails the test when nothing can be drawn.
Ref<Window> OpenTestWindow(int width, int height);
void CloseTestWindow();  // for tests that open their own

// Compares what is on the screen with Tests/Pictures/NAME.png; a few pixels may differ a little, as drivers round in
// their own ways. `./test --update` replaces the file instead: look at it before you commit it.
void ExpectPicture(const std::string& name);

}  // namespace qd
