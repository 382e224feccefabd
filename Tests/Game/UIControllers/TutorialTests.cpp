#include "Game/UIControllers/Tutorial/TutorialArrows.h"
#include "Game/UIControllers/Tutorial/TutorialConversation.h"
#include "Game/UIControllers/Tutorial/TutorialSkipButton.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Tests/Support/DialogStage.h"

namespace qd {
namespace {

struct TutorialTest : testing::Test {
    template <class T> T& Open(std::string_view name, int layer = 201) {
        struct Opened : ZelObject {
            void Set(SceneObject* object) { Object = object; }

            Ref<SceneObject> Object;
        };

        const auto opened = New<Opened>();
        UIManager::Inst().QueueDialog(name, "UIAssets/NUX/Common/" + std::string(name) + ".template",
            DialogLoadCall::Make<&Opened::Set>(opened.Get()), layer, 0);
        Stage.Frames(10);
        EXPECT_TRUE(opened->Object) << name;
        return *opened->Object->template Get<T>();
    }

    DialogStage Stage{1280, 800};
};

// It is beside its target, follows it, and leads from one part to the next.
TEST_F(TutorialTest, TheArrowPointsAtTheFirstPartThatIsSeen) {
    const auto part = [&](const char* id, const Vector2& place) {
        const auto object = New<SceneObject>(id, Stage.Stage.Root.Get());
        object->Add<Widget>().SetSize(100, 40);
        object->SetLocalPosition({place, 0});
        SetScriptId(*object, id);
        return object;
    };
    const Ref<SceneObject> first = part("first", {100, 50}), second = part("second", {-200, 0});
    auto& arrow = Open<ArrowDialogController>("PC-TutorialArrow");
    arrow.SetArrowDir(ArrowDialogController::ArrowDir::Down);
    arrow.SetTargets("missing,first,second");
    const auto place = [&] { return Vector2(Stage.Stage.Root->ToLocal(arrow.Object().Position())); };
    EXPECT_EQ(place(), Vector2(50, 50)) << "from the left, so that it hides no text above";
    first->SetLocalPosition({100, 90, 0});
    Stage.Frames(2);
    EXPECT_EQ(place(), Vector2(50, 90));
    first->SetActive(false);
    Stage.Frames(2);
    EXPECT_EQ(place(), Vector2(-200, 20));
    arrow.SetArrowDir(ArrowDialogController::ArrowDir::Right);
    EXPECT_EQ(place(), Vector2(-250, 0));
}

// A press counts once it is asked for, and once.
TEST_F(TutorialTest, AConversationGoesOnWithATap) {
    struct Script : ZelObject {
        void OnContinue() { ++Count; }

        int Count = 0;
    };

    const auto script = New<Script>();
    Context& node = *Context::Root().Get("dialog.tut");
    for (const char* side : {"left", "right"})
        for (const char* key : {"person", "text", "mood"})
            node.SetItem(std::string(side) + "." + key, key == std::string_view("text") ? " " : "");
    node.SetItem("enableBtn", 0);
    node.SetItem("isSmall", 0);
    auto& conversation = Open<TutorialConversationDialogController>("Conversation");
    conversation.OnScriptContinueEvent.Add<&Script::OnContinue>(script.Get());
    const auto tap = [&] {
        Input::Shared().PressFinger(1, {9, 9});
        for (int i = 0; i < 3; ++i) Input::Shared().NextFrame(), Stage.Frames(1);
        Input::Shared().ReleaseFinger(1, {9, 9});
        for (int i = 0; i < 3; ++i) Input::Shared().NextFrame(), Stage.Frames(1);
    };
    const auto takesTaps = [&] { return HitArea::FindAt(conversation.Object().Position()) != nullptr; };
    node.SetItem("enableBtn", 1);
    Stage.Frames(40);
    tap();
    EXPECT_EQ(script->Count, 0) << "nobody can have read it";
    EXPECT_FALSE(takesTaps()) << "that press was meant for what lies behind";
    Stage.Frames(30);
    EXPECT_TRUE(takesTaps());
    tap();
    EXPECT_EQ(script->Count, 1);
    node.SetItem("enableBtn", 0);
    tap();
    node.SetItem("enableBtn", 1);
    Stage.Frames(10);
    tap();
    EXPECT_EQ(script->Count, 1) << "the next line was not read either";
    Stage.Frames(30);
    tap();
    EXPECT_EQ(script->Count, 2);
}

TEST_F(TutorialTest, AScriptAsksWithButtonsOfItsOwn) {
    Context& node = *Context::Root().Get("dialog.question");
    node.SetItem("title", "Ready?");
    node.SetItem("desc", "It may hurt.");
    node.SetItem("buttons", "Go:yes,Not now:no:Red");
    node.SetItem("scriptId", "ask");
    node.SetItem("defaultBtn", "no");
    auto& popup = Open<DialogController>("ScriptedPopup");
    popup.Object().Get<ContextPathComponent>()->SetPath("/dialog.question");
    popup.InitScriptDialog();
    Stage.Frames(20);
    EXPECT_TRUE(ScriptIDRegistry::Inst().GetObject("ask.yes") && ScriptIDRegistry::Inst().GetObject("ask.no"));
    EXPECT_TRUE(popup.IsDismissable) << "the Back key says no";
}

}  // namespace
}  // namespace qd
