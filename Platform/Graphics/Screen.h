#pragma once
#include "Platform/Images/Image.h"

namespace qd {

class Framebuffer;

// The picture to which cameras draw and that `Window::Present` shows. It has the size of the window until another one
// is set, so it looks the same with and without a display. It exists while a window is open. Main thread.
class Screen {
public:
    static int Width();
    static int Height();
    static void SetSize(int width, int height);  // the picture is stretched to the window
    // Sets the resolution as a share of the full one, such as 0.5, so that the device has less to draw. `NativeWidth`
    // and `NativeHeight` return the full size.
    static void SetScale(float scale);
    static int NativeWidth();
    static int NativeHeight();
    static void SetSmoothing(int samples);  // 0, 2 or 4 samples a pixel
    // Smooths edges only while something needs it: the edges of large models have visible steps, those of pictures
    // don't.
    static void SetSmoothingOnDemand(int samples);
    // Call this in each frame that shows such a model; it takes effect from the next frame on.
    static void NeedSmoothing();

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
