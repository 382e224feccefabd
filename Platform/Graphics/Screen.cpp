#include "Platform/Graphics/Screen.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Gl.h"
#include <png.h>

namespace qd {
namespace {

struct ScreenState {
    Framebuffer Memory;
    int WindowWidth = 0;
    int WindowHeight = 0;
    int OwnWidth = 0;                       // 0: as the window
    int OwnHeight = 0;
    int Samples = 0;
};
std::unique_ptr<ScreenState> sScreen;

ScreenState& State() {
    if (!sScreen) throw Error("there is no screen before a window is open");
    return *sScreen;
}

}  // namespace

int Screen::Width() { return sScreen ? sScreen->Memory.GetFormat().Width : 0; }
int Screen::Height() { return sScreen ? sScreen->Memory.GetFormat().Height : 0; }
Framebuffer& Screen::Memory() { return State().Memory; }

void Screen::Open(int windowWidth, int windowHeight) {
    if (!sScreen) sScreen = std::make_unique<ScreenState>();
    sScreen->WindowWidth = windowWidth;
    sScreen->WindowHeight = windowHeight;
    Make();
}

void Screen::Close() { sScreen.reset(); }

void Screen::Make() {
    ScreenState& state = State();
    Framebuffer::Format format{.Width = state.OwnWidth ? state.OwnWidth : state.WindowWidth,
                               .Height = state.OwnWidth ? state.OwnHeight : state.WindowHeight, .HasDepth = true, .Samples = state.Samples};
    const Framebuffer::Format before = state.Memory.GetFormat();
    if (state.Memory.Make(format)) return;
    Console::Problem(FillPlaceholders("The graphics device refuses a screen of {0} x {1} pixels.", format.Width, format.Height));
    if (!state.Memory.Make(before)) throw Error("the graphics device has no memory for the screen");
}

void Screen::SetSize(int width, int height) {
    State().OwnWidth = std::max(width, 1);
    State().OwnHeight = std::max(height, 1);
    Make();
}

void Screen::FollowWindow() {
    State().OwnWidth = 0;
    Make();
}

void Screen::SetSmoothing(int samples) {
    State().Samples = samples;
    Make();
}

std::vector<uint8_t> Screen::ReadPixels() {
    Framebuffer& memory = Memory();
    const size_t row = static_cast<size_t>(Width()) * 4;
    std::vector<uint8_t> pixels(row * static_cast<size_t>(Height()));
    memory.Resolve();
    memory.ReadPixels(pixels.data());
    for (uint8_t *top = pixels.data(), *bottom = top + pixels.size() - row; top < bottom; top += row, bottom -= row)
        std::swap_ranges(top, top + row, bottom);
    return pixels;
}

bool Screen::SavePng(const std::string& path) {
    std::vector<uint8_t> pixels = ReadPixels();
    for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;      // a screen has no holes
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(Width());
    image.height = static_cast<png_uint_32>(Height());
    image.format = PNG_FORMAT_RGBA;
    if (png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), 0, nullptr)) return true;
    Console::Problem(FillPlaceholders("The picture {0} can't be written: {1}", path, image.message));
    return false;
}

}  // namespace qd
