#include "Game/Test/Scenes/FXTestEffects.h"
#include "Game/Test/Scenes/FXTestManager.h"
#include "Game/Test/Scenes/SceneFile.h"
#include "Game/Views/CommonView.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Base/Workers.h"
#include "Platform/Graphics/Screen.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GameContent.h"
#include "Tests/Support/PictureScene.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct SceneStand {
    SceneStand() { Stage.Scene.During(FramePhase::FRAME).Add<&DataManager::Update>(&DataManager::Inst()); }
    void Run(int frames) {
        while (frames-- > 0) {
            Time.Advance(0.05);
            Stage.Draw();
            Workers::Finish();
            MainThread::RunPosted();
        }
    }
    SceneFile& Open(const std::string& file) {
        auto& scene = New<SceneObject>("File")->Add<SceneFile>();
        EXPECT_TRUE(scene.Open(file)) << Log.Lines();
        Run(1);
        Load();
        return scene;
    }
    void Load() {
        for (int i = 0; i < 150 && FXTestManager::Instance->IsLoading(); ++i) Run(1);
    }
    Clock::Manual Time;
    CapturedLog Log;
    GameContent Content;
    PictureScene Stage{320, 200};
};

}  // namespace

// Each scene that comes with the project shows all that it names, and leaves nothing behind, as often as it is started.
TEST(Scenes, EndAsTheyBegan) {
    constexpr int TIMES = 50;
    SceneStand stand;
    for (const char* name : {"Ship", "Building", "World", "Beam"}) {
        SceneFile& scene = stand.Open("Content/Scenes/" + std::string(name) + ".json");
        FXTestManager& manager = *FXTestManager::Instance;
        size_t expected = 0;
        scene.Object().VisitBelow(Inactive::INCLUDE, [&](SceneObject& object) { return expected += object.Get<FXTestComponent>() != nullptr, false; });
        std::string before;
        for (int time = 0; time < TIMES; ++time) {
            ASSERT_EQ(manager.ActiveComponents().size(), expected) << name << ", time " << time << stand.Log.Lines();
            manager.StopComponents();
            stand.Run(3);
            if (time == 5) before = ListLiveObjects();  // some are kept for the next ones
            ASSERT_TRUE(time <= 5 || ListLiveObjects() == before) << name << ", time " << time << "\n" << before << "\nnow\n" << ListLiveObjects();
            manager.StartComponents();
            stand.Load();
        }
        scene.Object().DestroyNow();
        stand.Run(2);
        EXPECT_EQ(FXTestManager::Instance, nullptr);
        EXPECT_EQ(FxManager::Inst().GetNumObjects(), 0u) << name;
    }
}

// Whatever is asked of a component in whichever state, it is shown if and only if that was wished last; the list says the same.
TEST(Scenes, TheLastWishHolds) {
    SceneStand stand;
    stand.Open("Content/Scenes/Ship.json");
    FXTestManager& manager = *FXTestManager::Instance;
    std::map<FXTestComponent*, bool> wished;
    for (FXTestComponent* component : manager.ActiveComponents()) wished[component] = true;
    ASSERT_EQ(wished.size(), 3u) << stand.Log.Lines();
    Random random(4);
    for (int step = 0; step < 150; ++step) {
        const auto one = std::next(wished.begin(), random.Range(0, static_cast<int>(wished.size()) - 1));
        switch (random.Range(0, 3)) {
            case 0: one->first->Startup(), one->second = true; break;
            case 1: one->first->Shutdown(), one->second = false; break;
            case 2: one->first->Reload(), one->second = true; break;
            default: stand.Run(random.Range(1, 3));
        }
        for (const auto& [component, isWished] : wished) ASSERT_EQ(component->IsReady() || component->IsLoading(), isWished) << "step " << step;
    }
    stand.Load();
    EXPECT_EQ(manager.ActiveComponents().size(), static_cast<size_t>(std::ranges::count_if(wished, [](const auto& one) { return one.second; })));
    wished.begin()->first->Reload();
    manager.Object().Parent()->DestroyNow();            // while one loads
    stand.Run(3);
    EXPECT_EQ(FXTestManager::Instance, nullptr);
}

// A file that changes is shown anew; one with an unknown name leaves on the screen what was there.
TEST(Scenes, FollowTheirFile) {
    SceneStand stand;
    const std::string path = "build/scene-test.json";
    int written = 0;
    const auto write = [&](std::string_view effects) {
        std::string problem;
        EXPECT_TRUE(WriteFile(path, fmt::format(R"({{"view": {{"viewMode": "COMBAT"}}, "objects": [{}]}})", effects), &problem)) << problem;
        std::filesystem::last_write_time(path, std::filesystem::last_write_time(path) + std::chrono::seconds(++written));
    };
    const auto shown = [&] {
        stand.Run(40);
        return FXTestManager::Instance->ActiveComponents().size();
    };
    static constexpr std::string_view SHOT = R"({"is": "FXTestProjectile", "path": "projectiles/spec"})";
    write(SHOT);
    stand.Open(path);
    EXPECT_EQ(shown(), 1u);
    write(fmt::format("{0}, {0}", SHOT));
    EXPECT_EQ(shown(), 2u);
    write(R"({"is": "FXTestGhost"})");
    EXPECT_EQ(shown(), 2u);
    EXPECT_NE(stand.Log.Lines().find("FXTestGhost"), std::string::npos);
    write(R"({"is": "FXTestProjectile", "colour": 3})");
    EXPECT_EQ(shown(), 2u);
}

}  // namespace qd
