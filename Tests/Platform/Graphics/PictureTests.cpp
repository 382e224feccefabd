#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Graphics/Window.h"
#include <gtest/gtest.h>

using namespace qd;

TEST(Pictures, First) {
    std::string problem;
    Ref<Window> window = Window::Open({.Width = 400, .Height = 300, .IsHeadless = true}, problem);
    ASSERT_TRUE(window) << problem;
    auto look = New<Material>("TexturedColorSprite");
    look->Set("_MainTex", New<PixelTexture>(StandInImage()));
    auto mesh = New<Mesh>();
    {
        SpriteWriter writer(*mesh);
        writer.Add({-150, -100, 64, 64}, {0, 0, 1, 1}, Color32(255, 255, 255));
        writer.Add({-50, -100, 64, 64}, {0, 0, 1, 1}, Color32(255, 0, 0, 128));
        writer.SetClip({0, 0, 80, 80});
        writer.Add({-20, -20, 64, 64}, {0, 0, 1, 1}, Color32(255, 255, 255));
        SpriteVertex turned[4] = {{{70, 30, 0}, {0, 0}, {255, 255, 0}}, {{120, 60, 0}, {1, 0}, {255, 0, 0}}, {{40, 80, 0}, {0, 1}, {0, 255, 0}}, {{90, 110, 0}, {1, 1}, {0, 0, 255}}};
        writer.Add(turned);
        writer.ClearClip();
    }
    Painter::Begin({Screen::Memory(), Orthographic(150, 400.0f / 300, -10, 10)});
    Painter::Clear(Clearing::COLOR_AND_DEPTH, {0.1f, 0.1f, 0.3f});
    Painter::Draw({.Shape = mesh.Get(), .Look = look.Get()});
    ASSERT_TRUE(Screen::SavePng("/tmp/draw/first.png"));
    window->Present();
}
