#pragma once
#include "Platform/Images/Image.h"

namespace qd {

class Framebuffer;

// What the cameras draw to and `Window::Present` shows. Its size follows the window's until it is set, so it looks the
// same with and without a display. There is one while a window is open. Main thread.
class Screen {
public:
    static int Width();
    static int Height();
    static void SetSize(int width, int height);  // the picture is stretched to the window
    // Which part of the pixels along each side is drawn, such as 0.5, to spare the device. `NativeWidth` and
    // `NativeHeight` tell the size at 1.
    static void SetScale(float scale);
    static int NativeWidth();
    static int NativeHeight();
    static void SetSmoothing(int samples);  // 0, 2 or 4 samples a pixel
    // The same, but only while something needs it: the edges of large models show steps, pictures have none.
    static void SetSmoothingOnDemand(int samples);
    static void NeedSmoothing();  // called in each frame that shows such a model; holds from the next frame on

    // A copy of the picture; call it at the end of a frame.
    static Image ReadPixels();
    [[nodiscard]] static bool SavePng(const std::string& path);

    static Framebuffer* Memory();  // what cameras draw to; null while there is no window

private:
    friend class SceneRenderer;
    friend class Window;
    static void Open(int windowWidth, int windowHeight);
    static void Close();
    static void Make();
    static void BeginFrame();
};

}  // namespace qd
