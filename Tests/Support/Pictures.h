// Compares pictures that tests draw with saved ones that somebody has checked.
#pragma once
#include "Platform/Graphics/Window.h"

namespace qd {

// Returns an off-screen window of this size. All tests of a program share one window. The test fails if nothing can be
// drawn.
Ref<Window> OpenTestWindow(int width, int height);
void CloseTestWindow();  // for tests that open a window themselves

// Compares the screen with Tests/Pictures/NAME.png. A few pixels may differ slightly, since each driver rounds in its
// own way. `./test --update` replaces the file: look at it before you commit it.
void ExpectPicture(const std::string& name);

}  // namespace qd
