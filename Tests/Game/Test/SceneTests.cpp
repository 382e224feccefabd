#include "Game/Controllers/GameController.h"
#include "Game/Test/Scenes/FXTestEffects.h"
#include "Game/Test/Scenes/FXTestManager.h"
#include "Game/Test/Scenes/SceneFile.h"
#include "Game/Test/Scenes/SceneStage.h"
#include "Game/Views/CommonView.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Base/Workers.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GameContent.h"
#include "Tests/Support/LiveObjects.h"
#include "Tests/Support/PictureScene.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct SceneInput : ZelObject {
    void Run() { Input::Shared().NextFrame(); }
};

struct SceneStand {
    SceneStand() {
        Assets::KeepUnused(256 << 20);  // as in the game, so that pictures aren't loaded anew for each scene
        Stage.Scene.During(FramePhase::FRAME).Add<&DataManager::Update>(&DataManager::Inst());
    }
    ~SceneStand() { Assets::KeepUnused(0); }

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

// Starts each of the project's scenes many times. It must show everything that it names, and leave no objects behind.
void ExpectNoObjectsAfterRestarts(std::initializer_list<const char*> names, int times) {
    SceneStand stand;
    for (const char* name : names) {
        SceneFile& scene = stand.Open("Content/Scenes/" + std::string(name) + ".json");
        FXTestManager& manager = *FXTestManager::Instance;
        size_t expected = 0;
        scene.Object().VisitSubtree(Inactive::INCLUDE,
            [&](SceneObject& object) { return expected += object.Get<FXTestComponent>() != nullptr, false; });
        const auto live = [&] {
            std::map<std::string, int> counts = CountLiveObjects();
            counts["objects that a server told"] = static_cast<int>(
                manager.Stage()->View().Controller().FindAllObjectsOf<ObjectController>().size());
            return counts;
        };
        stand.Stage.Drawing = New<SceneRenderer>(stand.Stage.Scene);
        // The largest number of objects of each type. Some objects are kept for the next start.
        std::map<std::string, int> most;
        for (int time = 0; time < times; ++time) {
            ASSERT_EQ(manager.ActiveComponents().size(), expected) << name << ", time " << time << stand.Log.Lines();
            manager.StopComponents();
            stand.Run(3);
            if (time == 4) stand.Stage.Drawing = nullptr;  // by now everything has been drawn
            for (const auto& [type, count] : live())
                if (time <= times / 2) most[type] = std::max(most[type], count);
                else ASSERT_LE(count, most[type]) << type << " of " << name << ", time " << time;
            Random::Shared().SetSeed(1);  // so that each run shows the same effects; further ones would stay in memory
            manager.StartComponents();
            stand.Load();
            if (time < 3) stand.Run(5);  // small pictures of ships are loaded later, and stay in memory, too
        }
        scene.Object().DestroyNow();
        stand.Run(2);
        EXPECT_EQ(FXTestManager::Instance, nullptr);
        EXPECT_EQ(FxManager::Inst().GetNumObjects(), 0u) << name;
    }
}

}  // namespace

// Divided into several tests, since they take long and can run at the same time.
TEST(Scenes, RestartingShipsLeavesNoObjects) { ExpectNoObjectsAfterRestarts({"Ship"}, 50); }
TEST(Scenes, RestartingBuildingsAndBeamsLeavesNoObjects) { ExpectNoObjectsAfterRestarts({"Building", "Beam"}, 50); }
TEST(Scenes, RestartingWorldsLeavesNoObjects) { ExpectNoObjectsAfterRestarts({"World", "Planet"}, 50); }
TEST(Scenes, RestartingOtherScenesLeavesNoObjects) {
    ExpectNoObjectsAfterRestarts({"Base", "Hulls", "Fleet", "Effects"}, 20);
}

// Changes each field of a scene. The picture must change, too, by at least a certain number of pixels.
TEST(Scenes, EachFieldChangesThePicture) {
    static constexpr std::string_view
        SHIP = R"("COMBAT", "scrollZoomWorldSizeMinMultiplier": 0.3; "is": "FXTestShip", "path": "Ship/rebel_cruiser")",
        STORAGE = R"("BASE"; "is": "FXTestModule", "at": [6, 6], "type": "StorageA")",
        BEAM =
            R"("COMBAT"; "is": "FXTestBeam", "at": [-150, 0], "path": "beams/heavy/descriptor.txt", "warmupTime": 0.1, "fireTime": 100)";

    struct Row {
        std::string_view Usual, Changed;
        int Least;  // pixels
    };

    static constexpr Row ROWS[] = {
        // clang-format off
        {SHIP, R"(, "health": 0.3)", 100}, {SHIP, R"(, "shield": 0)", 30}, {SHIP, R"(, "shieldName": "halo")", 30},
        {SHIP, R"(, "screenEnabled": true)", 300}, {SHIP, R"(, "skin": "red")", 100}, {SHIP, R"(, "hasEnded": true)", 300},
        {STORAGE, R"(, "lines": ["f,ID,health,0.4"])", 100}, {STORAGE, R"(, "lines": ["f,ID,health,0"])", 300},
        {STORAGE, R"(, "lines": ["i,ID,powered,0"])", 300},
        {STORAGE, R"(, "state": "building")", 300}, {STORAGE, R"(, "state": "upgrading")", 300},
        {STORAGE, R"(, "shieldName": "default", "isSelected": true)", 300},
        {BEAM, R"(, "target": [0, 100])", 300}, {BEAM, R"(, "hitTarget": false)", 30}, {BEAM, R"(, "burstDelayTime": 0)", 30},
        {BEAM, R"(, "path": "beams/cold/descriptor.txt")", 300},
        {R"("COMBAT"; "is": "FXTestPlanet", "path": "ocean_1")", R"(, "path": "gas_1")", 3000},
        {R"("SECTOR"; "is": "FXTestMetaObject", "type": "StarA", "lines": ["p,ID,2500,2500,FFC860"])", R"(, "type": "StarB")", 300},
        // clang-format on
    };
    SceneStand stand;
    const auto draw = [&](std::string_view view, std::string_view fields) {
        const std::string path = "build/scene-fields.json";
        std::string problem;
        EXPECT_TRUE(WriteFile(path,
            fmt::format(R"({{"view": {{"viewMode": {}, "cameraZoom": 0}}, "objects": [{{{}}}]}})", view, fields),
            &problem))
            << problem;
        Random::Shared().SetSeed(1);
        SceneFile& scene = stand.Open(path);
        EXPECT_EQ(FXTestManager::Instance->ActiveComponents().size(), 1u) << fields << stand.Log.Lines();
        stand.Run(30);
        const Image picture = Screen::ReadPixels();
        scene.Object().DestroyNow();
        stand.Run(2);
        return picture;
    };
    for (const Row& row : ROWS) {
        const size_t end = row.Usual.find(';');
        const std::string_view view = row.Usual.substr(0, end), fields = row.Usual.substr(end + 1);
        const Image usual = draw(view, fields), changed = draw(view, std::string(fields) += row.Changed);
        int different = 0;
        const auto by = [&](size_t i) { return std::abs(usual.Pixels[i] - changed.Pixels[i]); };
        for (size_t i = 0; i < usual.Pixels.size(); i += 3) different += by(i) + by(i + 2) > 40;
        EXPECT_GE(different, row.Least) << row.Changed;
    }
}

// The game's views react to touches in these scenes, though the rest of the game is missing.
TEST(Scenes, SurviveTouchesAnywhere) {
    SceneStand stand;
    Input& input = Input::Shared();
    const auto listener = New<SceneInput>();
    stand.Stage.Scene.During(FramePhase::INPUT).Add<&SceneInput::Run>(listener.Get());
    Pointer::Shared().Follow(stand.Stage.Scene, input);
    for (const char* name : {"Ship", "Building", "World"}) {
        SceneFile& scene = stand.Open("Content/Scenes/" + std::string(name) + ".json");
        stand.Log.Clear();
        const size_t before = FXTestManager::Instance->ActiveComponents().size();
        Random random(7);
        for (int i = 0; i < 60; ++i) {
            const Vector2 from(random.Range(0, 320), random.Range(0, 200)),
                to = i % 4 ? from : Vector2(random.Range(0, 320), random.Range(0, 200));
            input.PressFinger(1, from);
            stand.Run(i % 7 ? 1 : 15);
            input.MoveFinger(1, to);
            stand.Run(1);
            input.ReleaseFinger(1, to);
            if (i % 10 == 0)
                input.AddKeyEvent({.Key = KeyCode::BACKSPACE}),
                    input.AddKeyEvent({.IsDown = false, .Key = KeyCode::BACKSPACE});
            stand.Run(2);
        }
        EXPECT_EQ(FXTestManager::Instance->ActiveComponents().size(), before) << name;
        EXPECT_EQ(stand.Log.Reports(), "") << name;
        scene.Object().DestroyNow();
        stand.Run(2);
    }
}

// Shows and hides parts of a scene at random moments. In the end, each part and the list must be as they were requested
// last.
TEST(Scenes, PartsAreShownAsRequestedLast) {
    SceneStand stand;
    stand.Open("Content/Scenes/Ship.json");
    FXTestManager& manager = *FXTestManager::Instance;
    std::map<FXTestComponent*, bool> wished;
    for (FXTestComponent* component : manager.ActiveComponents()) wished[component] = true;
    ASSERT_EQ(wished.size(), 4u) << stand.Log.Lines();
    Random random(4);
    for (int step = 0; step < 150; ++step) {
        const auto one = std::next(wished.begin(), random.Range(0, static_cast<int>(wished.size()) - 1));
        switch (random.Range(0, 3)) {
            case 0: one->first->Startup(), one->second = true; break;
            case 1: one->first->Shutdown(), one->second = false; break;
            case 2: one->first->Reload(), one->second = true; break;
            default: stand.Run(random.Range(1, 3));
        }
        for (const auto& [component, isWished] : wished)
            ASSERT_EQ(component->IsReady() || component->IsLoading(), isWished) << "step " << step;
    }
    stand.Load();
    EXPECT_EQ(manager.ActiveComponents().size(),
        static_cast<size_t>(std::ranges::count_if(wished, [](const auto& one) { return one.second; })));
    wished.begin()->first->Reload();
    manager.Object().Parent()->DestroyNow();  // while a part is being loaded
    stand.Run(3);
    EXPECT_EQ(FXTestManager::Instance, nullptr);
}

// If the scene's file changes, the scene must change, too. If the new file contains an unknown name, the old scene must
// stay.
TEST(Scenes, ReloadWhenTheirFileChanges) {
    SceneStand stand;
    const std::string path = "build/scene-test.json";
    int written = 0;
    const auto write = [&](std::string_view effects) {
        std::string problem;
        EXPECT_TRUE(
            WriteFile(path, fmt::format(R"({{"view": {{"viewMode": "COMBAT"}}, "objects": [{}]}})", effects), &problem))
            << problem;
        std::filesystem::last_write_time(
            path, std::filesystem::last_write_time(path) + std::chrono::seconds(++written));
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
