/*
 * Checks that an entity made from a template shows the pictures of its current state, and only
 * once they have loaded. The fixture sets up the entity manager, a viewport and a layer; Make
 * loads the template and puts the entity on the layer, and Drawn renders and lists what is
 * visible. Tests change the state of the entity between calls of Drawn.
 */
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/Visual.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GfxStage.h"

namespace qd {
namespace {

// A lamp with three states: off, on, and disabled. When it is disabled, a sign is shown in front of a light.
constexpr std::string_view LAMP =
    R"({"components": [{"is": "VisualParams", "Class": "Visual", "Area": [100, 50, 10, 10], "StateParams": [
    {"Name": "normal", "Type": "Display", "Display": {"Url": "red", "BitmapParams": {"Viewport": "layer", "Area": [0, 0, 20, 20], "HotSpot": [10, 10]}}},
    {"Name": "hover", "Type": "Display", "Display": {"Url": "green", "BitmapParams": {"Viewport": "layer"}}},
    {"Name": "disabled", "Container": {"Viewport": "layer", "Elements": [{"DisplayParams": {"Url": "green"}}, {"Indent": [5, 0, 0, 0], "DisplayParams": {"Url": "arrow"}}]}}]}]})";

struct VisualDisplayTest : testing::Test {
    static std::vector<std::pair<std::string, std::string>> Files() {
        auto files = TestAtlasFiles();
        files.emplace_back("lamp.template", LAMP);
        return files;
    }

    VisualDisplayTest() {
        Context::Init();
        EntityManager::Inst().Init();
        Stage.Action->CreateViewport({.Name = "layer"});
        Floor = New<Layer>("floor", Layer::Draws::YES);
        EntityManager::Inst().EntityRoot()->AddChild(Floor);
    }

    ~VisualDisplayTest() override {
        // The test's own reference has to go before the entity manager is shut down. The stage and
        // the scene are members, so they outlast this body.
        Floor = nullptr;
        EntityManager::Inst().DeInit();
        InputManager::RecreateSingleton();
        Scheduler::RecreateSingleton();
    }

    struct Maker : ZelObject {
        void OnMade(Ref<Entity> entity) { Made = entity; }

        Ref<Entity> Made;
    };

    // Loading the content delivers the entity to the maker, so `Made` must not be used before
    // that. Init then requests the pictures, and the caller has to load the content again before
    // they are drawn.
    Ref<Entity> Make() {
        const auto maker = New<Maker>();
        EntityManager::Inst().LoadParams("lamp.template", EntityManager::EntityCall::Make<&Maker::OnMade>(maker.Get()));
        Stage.Content.Load();
        Floor->AddChild(maker->Made);
        maker->Made->Init();
        return maker->Made;
    }

    // Returns the bottom left corners of everything that is drawn.
    std::string Drawn() {
        Gfx::Inst().Render(0);
        std::string all;
        // The corners are listed batch by batch, so their order in the text says nothing about
        // which picture is in front.
        for (const char* batch : {"layer # atlases/colors.asset", "layer # atlases/signs.asset"}) {
            const auto corners = Stage.Shown(batch);
            for (size_t i = 0; i < corners.size(); i += 4) all += ToText(Vector2(corners[i].Position)) + " ";
        }
        return all;
    }

    CapturedLog Log;
    World Scene;
    GfxStage Stage{Files()};
    Ref<Layer> Floor;
};

}  // namespace

TEST_F(VisualDisplayTest, ShowsThePicturesForTheCurrentState) {
    const Ref<Entity> lamp = Make();
    EXPECT_EQ(Drawn(), "") << "they are loading";
    Stage.Content.Load();
    // The hot spot lies on the entity's position: 100 - 10 = 90 and 50 - 10 = 40.
    EXPECT_EQ(Drawn(), "(90, 40) ") << Log.Lines();
    EXPECT_EQ(lamp->Area(), Rect(90, 40, 20, 20));
    lamp->SetPos({30, 40});
    EXPECT_EQ(Drawn(), "(20, 30) ");
    lamp->OnEnter();
    Stage.Content.Load();
    EXPECT_EQ(Drawn(), "(22, 32) ") << "as large as its picture";
    lamp->SetOption(Entity::Disabled);
    dynamic_cast<Visual&>(*lamp).UpdateState();
    Stage.Content.Load();
    // The sign is indented by 5, from 22 to 27. It comes from the second atlas, and thus stands
    // last.
    EXPECT_EQ(Drawn(), "(22, 32) (27, 32) ");
    lamp->ClearOption(Entity::Disabled);
    lamp->OnLeave();
    // No loading is needed here, as the first picture has been loaded before.
    EXPECT_EQ(Drawn(), "(20, 30) ");
    lamp->Dispose();
    EXPECT_EQ(Drawn(), "");
}

TEST_F(VisualDisplayTest, ShowsNothingIfDisposedWhileLoading) {
    const Ref<Entity> lamp = Make();
    lamp->Dispose();
    Stage.Content.Load();
    EXPECT_EQ(Drawn(), "");
    EXPECT_EQ(Stage.Shown("layer # atlases/colors.asset").size(), 0u);
    // A second lamp shows whether the disposed one left anything behind, which would appear as
    // another corner.
    const Ref<Entity> next = Make();
    Stage.Content.Load();
    EXPECT_EQ(Drawn(), "(90, 40) ") << "once";
}

}  // namespace qd
