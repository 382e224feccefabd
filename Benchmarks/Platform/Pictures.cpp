// Scrolls past 300 pictures of 256 x 256, three new ones in each frame. Worker threads load them, so that no frame has
// to wait.
#include "Tests/Support/Pictures.h"
#include "Benchmarks/Support/Goals.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Workers.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/Atlas.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Sprite.h"
#include <ctime>
#include <filesystem>

namespace qd {
namespace {

constexpr int PICTURES = 300, SIDE = 256, STEP = 220;

std::string WritePictures() {
    const std::string folder = std::filesystem::temp_directory_path().string() + "/scrolled-pictures";
    for (int i = 0; i < PICTURES; ++i) {
        Image image(SIDE, SIDE);
        for (int y = 0; y < SIDE; ++y)
            for (int x = 0; x < SIDE; ++x) {
                const int colors[] = {x + i * 7, y * (i % 5 + 1) / 2, (x ^ y) + i, 255};
                std::copy_n(colors, 4, image.At(x, y));
            }
        (void)WriteFile(folder + "/UIAssets/Sprites/p" + std::to_string(i) + ".png", WritePng(image));
    }
    return folder;
}

// Reports the slowest frame of each round past all pictures.
void ScrollPictures(benchmark::State& state) {
    static const std::string folder = WritePictures();
    const Ref<Window> window = OpenTestWindow(1024, 768);
    Assets::SetFolder(folder);
    Atlas::SetWaitsForPictures(false);
    {
        World world;
        const auto renderer = New<SceneRenderer>(world);
        InterfaceRoot& root = New<SceneObject>("UI Root")->Add<InterfaceRoot>();
        auto list = New<SceneObject>("List", &root.Object());
        Panel& panel = list->Add<Panel>();
        panel.SetClipping(true);
        panel.SetClipRegion({}, {800, 700});
        for (int i = 0; i < PICTURES; ++i) {
            auto row = New<SceneObject>("Row", list.Get());
            row->SetLocalPosition({i % 3 * STEP - STEP, -i / 3 * STEP, 0});
            Sprite& sprite = row->Add<Sprite>();
            sprite.SetName("p" + std::to_string(i));
            sprite.Resize(Vector2(200));
        }
        int pages = 0;
        for (auto _ : state) {
            double slowest = 0;
            for (int frame = 0; frame < PICTURES / 3; ++frame) {
                const double from = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
                list->SetLocalPosition({0, static_cast<float>(frame * STEP), 0});
                panel.SetClipOffset({0, static_cast<float>(frame * -STEP)});
                world.RunFrame();
                window->Present();
                slowest = std::max(slowest, ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - from);
                pages = std::max(pages, Atlas::InUse().Pages);
            }
            state.SetIterationTime(slowest);
        }
        state.counters["pages"] = pages;
    }
    Workers::Finish();
    Atlas::SetWaitsForPictures(true);
    Atlas::Forget();
    Assets::SetFolder("");
    CloseTestWindow();
}

BENCHMARK(ScrollPictures)->UseManualTime()->Iterations(5);
GOAL_TIME("scroll 300 pictures by, the slowest frame", "ScrollPictures/iterations:5/manual_time", 16ms);

}  // namespace
}  // namespace qd
