#include "Benchmarks/Support/Goals.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/TextLayout.h"
#include "Platform/Widgets/TextureWidget.h"
#include "Tests/Support/Pictures.h"
#include <pango/pangoft2.h>

namespace qd {
namespace {

std::string Sentence(std::string_view on, std::string_view off) {
    std::string text;
    size_t seen = 0;
    constexpr std::string_view PLAIN = "Repair yard: 3:45 left, AVATAR is on her way Toward Waypoint 12. ";
    while (seen < 300) {
        ((text += on) += PLAIN.substr(0, 12)) += off;
        text += PLAIN.substr(12, std::min<size_t>(300 - seen, PLAIN.size()) - 12);
        seen += PLAIN.size();
    }
    return text;
}

// Lays out 300 characters with coloured parts in lines of 600 pixels.
void PlaceText(benchmark::State& state) {
    const std::string text = Sentence("[6ED24E]", "[-]");
    TextLayout layout;
    for (auto _ : state) {
        layout.Place(text, {.PixelSize = 18, .Width = 600});
        benchmark::DoNotOptimize(layout.Size());
    }
}

BENCHMARK(PlaceText);

void PlacePangoText(benchmark::State& state) {
    const std::string text = Sentence("<span color=\"#6ED24E\">", "</span>");
    PangoFontMap* fonts = pango_ft2_font_map_new();
    PangoContext* context = pango_font_map_create_context(fonts);
    PangoLayout* layout = pango_layout_new(context);
    PangoFontDescription* font = pango_font_description_from_string("Play 14");
    pango_layout_set_font_description(layout, font);
    pango_layout_set_width(layout, 600 * PANGO_SCALE);
    for (auto _ : state) {
        int width = 0, height = 0;
        pango_layout_set_markup(layout, text.data(), static_cast<int>(text.size()));
        pango_layout_get_pixel_size(layout, &width, &height);
        benchmark::DoNotOptimize(width);
    }
    pango_font_description_free(font);
    g_object_unref(layout);
    g_object_unref(context);
    g_object_unref(fonts);
}

BENCHMARK(PlacePangoText);
GOAL_TIME("lay out 300 characters with mark-up", "PlaceText", 5us);
GOAL_RATIO("lay out a text, beside Pango", "PlaceText", "PlacePangoText", 35);

struct OpenWindow {
    OpenWindow() { OpenTestWindow(1280, 800); }

    ~OpenWindow() { CloseTestWindow(); }
};

// A dialog of 200 widgets, half of them texts.
struct Dialog {
    Dialog() {
        InterfaceRoot& root = New<SceneObject>("UI Root")->Add<InterfaceRoot>();
        for (int i = 0; i < 100; ++i) {
            auto row = New<SceneObject>("Row", &root.Object());
            row->SetLocalPosition({i % 10 * 100 - 450, i / 10 * 60 - 270, 0});
            row->Add<Sprite>().SetName("row");
            Label& label = New<SceneObject>("Label", row.Get())->Add<Label>();
            label.SetText("Repair yard " + ToText(i));
            Labels.push_back(&label);
        }
        World.RunFrame();
    }

    OpenWindow Shown;
    qd::World World;
    Ref<SceneRenderer> Renderer = New<SceneRenderer>(World);
    std::vector<Label*> Labels;
};

void DrawDialog(benchmark::State& state) {
    Dialog dialog;
    int frame = 0;
    const std::vector<Panel*> panels = InterfaceRoot::All().front()->Panels();
    for (auto _ : state) {
        ++frame;
        for (int64_t i = 0; i < state.range(); ++i)
            dialog.Labels[static_cast<size_t>(i)]->SetText(frame % 2 ? "3:45 left" : "3:44 left");
        Label::ProcessWaiting();
        for (Panel* panel : panels) panel->UpdatePicture(*InterfaceRoot::All().front());
    }
}

BENCHMARK(DrawDialog)->ArgName("changing")->Arg(0)->Arg(1)->Arg(100);
GOAL_TIME("200 widgets of which one changes, a frame", "DrawDialog/changing:1", 50us);
GOAL_TIME("200 widgets of which none changes, a frame", "DrawDialog/changing:0", 3us);

}  // namespace
}  // namespace qd
