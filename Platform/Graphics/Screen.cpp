#include "Platform/Graphics/Screen.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/Framebuffer.h"

namespace qd {
namespace {

struct ScreenState {
    Framebuffer Target;
    Framebuffer SpareTarget;  // replaces `Target` when the smoothing of edges begins or ends
    int WindowWidth = 0;
    int WindowHeight = 0;
    int OwnWidth = 0;  // 0: the picture is as large as the window
    int OwnHeight = 0;
    int Samples = 0;
    bool IsOnDemand = false;
    int SmoothFrames = 0;  // for how many more frames edges are smoothed
    float Scale = 1;

    int UsedSamples() const { return !IsOnDemand || SmoothFrames > 0 ? Samples : 0; }

    int NativeWidth() const { return OwnWidth ? OwnWidth : WindowWidth; }

    int NativeHeight() const { return OwnWidth ? OwnHeight : WindowHeight; }
};

std::unique_ptr<ScreenState> sScreen;

ScreenState& State() {
    if (!sScreen) throw Error("there is no screen before a window is open");
    return *sScreen;
}

}  // namespace

int Screen::Width() { return sScreen ? sScreen->Target.GetFormat().Width : 0; }

int Screen::Height() { return sScreen ? sScreen->Target.GetFormat().Height : 0; }

Framebuffer* Screen::Target() { return sScreen ? &sScreen->Target : nullptr; }

void Screen::Open(int windowWidth, int windowHeight) {
    if (!sScreen) sScreen = std::make_unique<ScreenState>();
    sScreen->WindowWidth = windowWidth;
    sScreen->WindowHeight = windowHeight;
    Make();
}

void Screen::Close() { sScreen.reset(); }

void Screen::Make() {
    ScreenState& state = State();
    const auto scaled = [&](int size) { return std::max(static_cast<int>(state.Scale * static_cast<float>(size)), 1); };
    Framebuffer::Format format{.Width = scaled(state.NativeWidth()),
        .Height = scaled(state.NativeHeight()),
        .HasDepth = true,
        .Samples = state.UsedSamples()};
    const Framebuffer::Format before = state.Target.GetFormat();
    // Pictures with and without smoothed edges need different framebuffers. Both are kept, since creating one would
    // delay the frame. On very large screens, two would take too much memory.
    constexpr int MOST_PIXELS = 2560 * 1600;
    if (before.Samples != format.Samples && format.Width * format.Height <= MOST_PIXELS)
        std::swap(state.Target, state.SpareTarget);
    if (state.Target.Make(format)) return;
    Console::Problem(
        FillPlaceholders("The graphics device refuses a screen of {0} x {1} pixels.", format.Width, format.Height));
    if (!state.Target.Make(before)) throw Error("the graphics device has no memory for the screen");
}

void Screen::SetSize(int width, int height) {
    State().OwnWidth = std::max(width, 1);
    State().OwnHeight = std::max(height, 1);
    Make();
}

void Screen::SetScale(float scale) {
    if (std::exchange(State().Scale, scale) != scale) Make();
}

int Screen::NativeWidth() { return sScreen ? sScreen->NativeWidth() : 0; }

int Screen::NativeHeight() { return sScreen ? sScreen->NativeHeight() : 0; }

void Screen::SetSmoothing(int samples) {
    State().Samples = samples;
    State().IsOnDemand = false;
    Make();
}

void Screen::SetSmoothingOnDemand(int samples) {
    State().Samples = samples;
    State().IsOnDemand = true;
    // Some drivers compile each shader a second time when edges are smoothed. So edges are already smoothed while the
    // game starts, and no later frame is delayed.
    NeedSmoothing();
    Make();
}

void Screen::NeedSmoothing() {
    constexpr int FRAMES = 120;  // Long enough to avoid frequent changes when ships appear only for a moment.
    if (sScreen) sScreen->SmoothFrames = FRAMES;
}

void Screen::BeginFrame() {
    if (!sScreen || !State().IsOnDemand) return;
    State().SmoothFrames = std::max(State().SmoothFrames - 1, 0);
    Make();
}

Image Screen::ReadPixels() {
    Framebuffer& memory = State().Target;
    Image image(Width(), Height(), PixelFormat::RGB);
    memory.Resolve();
    memory.ReadImage(image);
    return image;
}

bool Screen::SavePng(const std::string& path) {
    std::string problem;
    if (WriteFile(path, WritePng(ReadPixels()), &problem)) return true;
    Console::Problem(problem);
    return false;
}

}  // namespace qd
