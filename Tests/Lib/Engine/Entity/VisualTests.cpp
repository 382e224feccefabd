/*
 * Loads visual entities from small templates and checks which pictures, models and effects they
 * show as their state changes. A load answers in two steps: the fixture first delivers the
 * template and gets the entity, and the entity then asks for pictures or models that stay pending
 * until the test releases them. This lets a test change the state, replace a model or dispose the
 * entity while an answer is still on its way. The singletons are set up before each test and reset
 * after it.
 */
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/Visual.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Platform/Images/Image.h"
#include "Tests/Support/BuiltInContent.h"
#include "Tests/Support/CapturedConsole.h"
#include "Tests/Support/CapturedLog.h"

namespace qd {
namespace {

// Pictures and models that only finish loading when the test says so.
struct VisualTest : testing::Test {
    struct Picture : GfxDisplay {
        void SetPosition(const Vector2& value) override { Position = value; }

        Vector2 HotSpot() const override { return {16, 16}; }

        Vector2 Size() const override { return {32, 32}; }

        void SetSize(const Vector2&) override {}

        void SetVisible(bool value) override { IsVisible = value; }

        std::string Name;
        Vector2 Position{};
        bool IsVisible = false;
    };

    struct Model : GfxDisplay3D {
        void SetTransform(const Vector3&, const Vector3&, const Quaternion&) override {}

        std::string Url;
    };

    struct Thing : Visual {
        // Only remembers the answer instead of giving it. The picture is also kept in a list of
        // its own, so that Shown can still examine it after the entity has replaced or disposed
        // it.
        void CreateDisplay(std::string_view state, Ref<DisplayCall> onLoaded) override {
            auto picture = New<Picture>();
            picture->Name = state;
            Pending.push_back([=] { onLoaded->Process(picture); });
            Pictures.push_back(picture);
        }

        // Unlike a picture, the model is returned at once and reported as loaded later, so the
        // entity can already own, and dispose, a model that isn't ready.
        Ref<GfxDisplay3D> CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) override {
            auto model = New<Model>();
            model->Url = url;
            Pending.push_back([=] { onLoaded->Process(model); });
            Models.push_back(model);
            return model;
        }

        // Takes the whole list away before calling anything. An answer that makes the entity ask
        // for another picture adds it to the new list, where it waits for the next call and
        // doesn't disturb this loop.
        void Load() {
            for (const auto& load : std::exchange(Pending, {})) load();
        }

        // Lists what isn't disposed, in the order of creation. A model that the entity doesn't yet
        // use as its current display is marked as loading, so two names mean that the old and the
        // new one exist together.
        std::string Shown() const {
            std::string names;
            for (const Ref<Picture>& picture : Pictures)
                if (picture->IsVisible && !picture->IsDisposed()) names += picture->Name + " ";
            for (const Ref<Model>& model : Models)
                if (!model->IsDisposed()) names += model->Url + (CurrentDisplay3D() == model.Get() ? " " : "(loads) ");
            return names;
        }

        std::vector<std::function<void()>> Pending;
        std::vector<Ref<Picture>> Pictures;
        std::vector<Ref<Model>> Models;
    };

    VisualTest() {
        Context::Init();
        ExpressionManager::Inst().UnRegisterAll();
        // The condition is matched as a whole text and answered by this function, with a missing
        // value counting as 0.
        ExpressionManager::Inst().Register(
            "[broken]==1", [](const Context& context) { return context.GetValueOrElse("broken", 0) == 1; });
        EntityManager::Inst().Init();
        EntityManager::Inst().Register<Thing>("Thing");
    }

    ~VisualTest() override {
        EntityManager::Inst().DeInit();
        InputManager::RecreateSingleton();
        Scheduler::RecreateSingleton();
        ExpressionManager::Inst().UnRegisterAll();
        EndFrame();
    }

    // Clears the former answer, asks for the entity and lets the content arrive, which is when the
    // listener is called. The result is null if nothing was made and also if the entity is of
    // another class, so a test that overrides the class has to look at the listener instead.
    Ref<Thing> Load(std::string_view url, std::string_view classOverride = {}) {
        Listener->Made = nullptr;
        Listener->Answers = 0;
        EntityManager::Inst().LoadParams(
            url, EntityManager::EntityCall::Make<&User::OnMade>(Listener.Get()), classOverride);
        Content.Load();
        return dynamic_cast<Thing*>(Listener->Made.Get());
    }

    struct User : ZelObject {
        void OnMade(Ref<Entity> entity) {
            Made = entity;
            ++Answers;
        }

        Ref<Entity> Made;
        int Answers = 0;
    };

    // A mask of 8 x 8 pixels, each 4 x 4 units large. Only the one at (4, 8) can be hit.
    static std::string Mask() {
        Image image(8, 8);
        image.At(1, 1)[3] = 255;
        return WritePng(image);
    }

    CapturedLog Log;
    CapturedConsole Console;
    // The planet has looks for three states, but only "broken" has a rule that depends on data.
    // The ship's wreck has a single skin without a name, which serves for each chosen skin, and
    // its state "gone" names no mesh. In the smoking one, two groups share an index and so replace
    // each other, while the exhaust has its own.
    BuiltInContent Content{{{"planet.template",
                                R"({"components": [{"is": "VisualParams", "Class": "Thing", "Area": [100, 50, 10, 10],
            "StateParams": [{"Name": "normal"}, {"Name": "broken"}, {"Name": "selected"}],
            "UpdateStates": [{"Name": "broken", "Value": "[broken]==1"}],
            "Dummies": [{"Name": "gun", "Position": [1, 2, 3]}]}]})"},
        {"ship.template", R"({"components": [{"is": "VisualParams", "Class": "Thing",
            "Meshes": [{"Name": "hull", "Skins": [{"EngineObjectName": "plain"}, {"SkinName": "red", "EngineObjectName": "painted"}]}, {"Name": "wreck", "Skins": [{"EngineObjectName": "wreck"}]}],
            "MeshStates": [{"State": "normal", "MeshName": "hull"}, {"State": "broken", "MeshName": "wreck"}, {"State": "gone", "MeshName": ""}]}]})"},
        {"masked.template",
            R"({"components": [{"is": "VisualParams", "Class": "Thing", "Area": [0, 0, 32, 32], "HitMaskTexture": "mask.png"}]})"},
        {"mask.png", Mask()},
        {"smoking.template",
            R"({"components": [{"is": "VisualParams", "Class": "Thing", "StateParams": [{"Name": "normal"}, {"Name": "broken"}], "Dummies": [{"Name": "gun", "Position": [1, 2, 3]}],
            "FxGroups": {"FxGroups": [{"Name": "normal", "GroupIndex": "AnimActiveState", "Items": [{"Fx": "lamp"}]}, {"Name": "exhaust", "GroupIndex": "Exhaust", "Items": [{"Fx": "flame"}]},
                {"Name": "broken", "GroupIndex": "AnimActiveState", "Items": [{"Fx": "fire", "Slot": "gun"}, {"Fx": "lamp", "Skin": "red"}, {"Fx": "lamp", "Slot": "nowhere"}]}]}}]})"},
        {"GameAssets/FX/lamp.template", R"({"components": [{"is": "FxParams", "Params": {"EventsTime": 9}}]})"},
        {"GameAssets/FX/fire.template", R"({"components": [{"is": "FxParams", "Params": {"EventsTime": 9}}]})"},
        {"GameAssets/FX/flame.template", R"({"components": [{"is": "FxParams", "Params": {"EventsTime": 9}}]})"},
        {"empty.template", R"({})"}}};
    Ref<User> Listener = New<User>();
};

}  // namespace

TEST_F(VisualTest, StateDependsOnDataAndPointer) {
    Context::Root().SetItem("ship.3.broken", 0);
    const Ref<Thing> thing = Load("planet.template");
    ASSERT_TRUE(thing) << Console.Lines() << Log.Lines();
    // The rule reads "broken" relative to this path, so changing ship.3.broken below changes the
    // state of this entity.
    thing->SetContextStr("ship.3");
    EntityManager::Inst().EntityRoot()->AddChild(thing);
    thing->Init();
    thing->Load();
    EXPECT_EQ(thing->Shown(), "normal ");
    // The loaded picture decides: its size of 32 x 32 replaces the 10 x 10 of the template, and
    // its hot spot moves the corner to 100 - 16 = 84 and 50 - 16 = 34.
    EXPECT_EQ(thing->Area(), Rect(84, 34, 32, 32));
    EXPECT_EQ(*thing->FindDummy("gun"), Vector3(1, 2, 3));

    thing->OnEnter();
    EXPECT_EQ(thing->CurrentVisualState(), "hover");
    EXPECT_EQ(thing->Shown(), "normal ") << "it has no look of its own for the pointer";
    Context::Root().SetItem("ship.3.broken", 1);
    EXPECT_EQ(thing->CurrentVisualState(), "broken");
    Context::Root().SetItem("ship.3.broken", 0);  // before its picture is loaded
    // The answer for "broken" arrives after the state has changed back, so the picture may be kept
    // but must not appear.
    thing->Load();
    EXPECT_EQ(thing->Shown(), "normal ");
    Context::Root().SetItem("ship.3.broken", 1);
    EXPECT_EQ(thing->Shown(), "broken ") << "loaded once";
    // Two kinds of missing looks differ: the pointer state above falls back to the normal picture,
    // whereas a disabled entity shows none, although it still has its display.
    thing->SetOption(Entity::Disabled);
    thing->UpdateState();
    EXPECT_EQ(thing->Shown(), "") << "no picture for it";
    EXPECT_TRUE(thing->HasDisplay());

    thing->SetState("selected");
    // The picture for "selected" is still pending here. Neither its late answer nor a later change
    // of the data may bring anything back.
    thing->Dispose();
    thing->Load();
    Context::Root().SetItem("ship.3.broken", 0);
    EXPECT_EQ(thing->Shown(), "");
}

TEST_F(VisualTest, ReleasesReplacedModels) {
    const Ref<Thing> ship = Load("ship.template");
    ASSERT_TRUE(ship) << Console.Lines() << Log.Lines();
    ship->Init();
    EXPECT_EQ(ship->Shown(), "plain(loads) ");
    ship->SetSkin("red");
    ship->SetState("normal");
    EXPECT_EQ(ship->Shown(), "painted(loads) ");
    // Both answers are pending, also the one for "plain", which was disposed before it was loaded.
    // That one must not become the current model.
    ship->Load();
    EXPECT_EQ(ship->Shown(), "painted ");
    ship->SetState("broken");
    EXPECT_EQ(ship->Shown(), "painted wreck(loads) ") << "the old one until the new one is there";
    ship->Load();
    EXPECT_EQ(ship->Shown(), "wreck ");
    // An empty mesh name leads back to the hull with the chosen skin. The first "painted" was
    // disposed when the wreck arrived, so a second one has to load.
    ship->SetState("gone");
    EXPECT_EQ(ship->Shown(), "wreck painted(loads) ") << "as normal";
    ship->Dispose();
    ship->Load();
    EXPECT_EQ(ship->Shown(), "");
}

TEST_F(VisualTest, EffectsBeginWithTheirState) {
    FxManager::RecreateSingleton();
    const auto live = [] {
        // Updates before reading the list, so that changes since the last call are settled. The
        // first 14 characters of each name are the folder GameAssets/FX/, which leaves "lamp" or
        // "fire".
        FxManager::Inst().Update(0.01f);
        std::string names;
        for (const Ref<FxObject>& fx : FxManager::Inst().Objects()) names += fx->Params()->Name.substr(14) + " ";
        return names;
    };
    const Ref<Thing> thing = Load("smoking.template");
    ASSERT_TRUE(thing) << Console.Lines() << Log.Lines();
    thing->Init();
    EXPECT_EQ(live(), "lamp ");
    thing->CreateFxGroup("exhaust", 0.5f);
    EXPECT_EQ(live(), "lamp flame ");
    EXPECT_EQ(FxManager::Inst().Objects()[1]->Intensity, 0.5f);
    // Ends the lamp, because "normal" and "broken" have the same group index, but not the flame of
    // the other index. Of the three items of "broken" only the fire remains: no red skin is set,
    // and the slot "nowhere" is merely reported in the log.
    thing->SetState("broken");
    EXPECT_EQ(live(), "flame fire ")
        << "in place of others of its kind; not those of another skin, or without their slot";
    EXPECT_NE(Log.Lines().find("slot nowhere referenced by broken / lamp doesn't exist"), std::string::npos)
        << Log.Lines();
    thing->Render({10, 20});
    // The fire sits at the slot "gun", (1, 2, 3), so drawing the entity at (10, 20) puts it at
    // (11, 22) with a depth of 3.
    EXPECT_EQ(FxManager::Inst().Objects()[1]->Pos, Vector2(11, 22));
    EXPECT_EQ(FxManager::Inst().Objects()[1]->PosZ, 3);
    thing->SetFxGroupVisible(false);
    EXPECT_FALSE(FxManager::Inst().Objects()[0]->IsVisible());
    thing->Dispose();
    thing->Load();  // a late answer may still call this
    EXPECT_EQ(live(), "");
}

TEST_F(VisualTest, IsHitByItsMask) {
    const Ref<Thing> thing = Load("masked.template");
    ASSERT_TRUE(thing && thing->HasHitMask()) << Console.Lines() << Log.Lines();
    EXPECT_FALSE(thing->FindAt({0, 0}));
    EXPECT_TRUE(thing->FindAt({4, 8}));
    EXPECT_FALSE(thing->FindAt({8, 8}));
    // The offsets from -4 to 4 give 9 x 9 = 81 points around (5, 9), and the pixel that can be hit
    // covers 4 x 4 = 16 of them.
    EXPECT_NEAR(thing->FindThisCoverageAt({5, 9}, -4, 4), 16.0 / 81, 0.001);
}

TEST_F(VisualTest, AnswersEveryLoadAlsoForInvalidFiles) {
    // An empty class takes the one from the template. Unknown classes, a template without
    // components and a missing file must also answer exactly once, with null, or whoever waits for
    // the entity would wait forever.
    const struct {
        const char* Url;
        const char* Class;
        bool IsMade;
    } ROWS[] = {{"planet.template", "", true}, {"planet.template", "Layer", true},
        {"planet.template", "Submarine", false}, {"empty.template", "", false}, {"nothing.template", "", false}};

    for (const auto& row : ROWS) {
        SCOPED_TRACE(std::string(row.Url) + " " + row.Class);
        (void)Load(row.Url, row.Class);
        EXPECT_EQ(Listener->Answers, 1);
        EXPECT_EQ(bool(Listener->Made), row.IsMade);
    }
}

}  // namespace qd
