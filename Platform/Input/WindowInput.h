#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Math/Vector.h"

union SDL_Event;

namespace qd {

class Input;
class Window;

// Passes a window's events to `Input`. Must exist as long as the window.
class WindowInput : public ZelObject {
public:
    WindowInput(Window& window, Input& input);
private:
    void OnSystemEvent(const SDL_Event& event);
    Input& mInput;
};

}  // namespace qd
