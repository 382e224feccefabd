#pragma once
#include "Platform/Images/Image.h"

namespace qd {

class Framebuffer;

// The picture to which cameras draw and which `Window::Present` shows. By default it has the window's size. It exists
// only while there is a window. Main thread only.
class Screen {
public:
    static int Width();
    static int Height();
    static void SetSize(int width, int height);  // the picture is then stretched to the window's size
    // Draws at a lower resolution, such as 0.5 of the full one, so that slow devices have less to do. `NativeWidth` and
    // `NativeHeight` return the full resolution.
    static void SetScale(float scale);
    static int NativeWidth();
    static int NativeHeight();
    static void SetSmoothing(int samples);  // 0, 2 or 4 samples per pixel; more samples make smoother edges
    // Smooths edges only in frames that need it, see `NeedSmoothing`.
    static void SetSmoothingOnDemand(int samples);
    // Must be called in each frame that shows a large model. It takes effect in the next frame.
    static void NeedSmoothing();

    // Returns a copy of the picture. Call it at the end of a frame.
    static Image ReadPixels();
    [[nodiscard]] static bool SavePng(const std::string& path);

    static Framebuffer* Target();  // what cameras draw to; null if there is no window

private:
    friend class SceneRenderer;
    friend class Window;
    static void Open(int windowWidth, int windowHeight);
    static void Close();
    static void Make();
    static void BeginFrame();
};

}  // namespace qd
