#include "Game/UIControllers/Tutorial/TutorialArrows.h"
#include "Game/UIControllers/Tutorial/TutorialConversation.h"
#include "Game/UIControllers/Tutorial/TutorialSkipButton.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/UIManagement/HudObstacle.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/TextureWidget.h"
#include "Tests/Support/DialogStage.h"

namespace qd {
namespace {

struct TutorialTest : testing::Test {
    TutorialTest() { InputManager::Inst().SetLastInputTime(TimeManager::GetRealTimeSinceStartup() - 60); }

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

// The arrow must be beside its target and follow it. If there are several targets, it points to the first visible one.
TEST_F(TutorialTest, TheArrowPointsAtItsFirstVisibleTarget) {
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
    EXPECT_EQ(place(), Vector2(50, 50)) << "the arrow must point from the left, where it hides no text";
    first->SetLocalPosition({100, 90, 0});
    Stage.Frames(2);
    EXPECT_EQ(place(), Vector2(50, 90));
    first->SetActive(false);
    Stage.Frames(2);
    EXPECT_EQ(place(), Vector2(-200, 20));
    // a text, such as a mission, which the arrow mustn't cover
    const Ref<SceneObject> words = part("words", {-200, 50});
    words->Add<HudObstacle>();
    Stage.Frames(2);
    EXPECT_EQ(place(), Vector2(-250, 0)) << "the arrow must not cover the text";
    words->Destroy();
    arrow.SetArrowDir(ArrowDialogController::ArrowDir::Right);
    EXPECT_EQ(place(), Vector2(-250, 0));
    arrow.SetGridPosTarget({5, 5});
    second->SetLocalPosition({100, 0, 0});
    Stage.Frames(2);
    EXPECT_EQ(place(), Vector2(-250, 0)) << "the arrow must stay, since its script has set another target";
}

// A tap only counts once, only if the script waits for it, and only after there was time to read the text.
TEST_F(TutorialTest, ATapContinuesAConversationOnce) {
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
    EXPECT_EQ(script->Count, 0) << "a tap must not continue before anybody can have read the text";
    EXPECT_FALSE(takesTaps()) << "an early press must go to what lies behind the conversation";
    Stage.Frames(30);
    EXPECT_TRUE(takesTaps());
    tap();
    EXPECT_EQ(script->Count, 1);
    node.SetItem("enableBtn", 0);
    tap();
    node.SetItem("enableBtn", 1);
    Stage.Frames(10);
    tap();
    EXPECT_EQ(script->Count, 1) << "a tap must not skip the next text before anybody can have read it";
    Stage.Frames(30);
    tap();
    EXPECT_EQ(script->Count, 2);
}

// The server can begin a conversation while the player is busy. It must stay hidden until the player pauses.
TEST_F(TutorialTest, AConversationWaitsWhileThePlayerIsBusy) {
    Context::Root().SetItem("dialog.tut.isSmall", 0);
    InputManager::Inst().SetLastInputTime(TimeManager::GetRealTimeSinceStartup());
    auto& conversation = Open<TutorialConversationDialogController>("Conversation");
    const auto* talk = conversation.Object().FindChild("Large")->Get<InterfaceElement>();
    EXPECT_EQ(talk->Alpha(), 0);
    Stage.Frames(70);
    EXPECT_EQ(talk->Alpha(), 1);
}

TEST_F(TutorialTest, ASpeakersPictureFollowsTheMood) {
    Context& side = *Context::Root().Get("dialog.tut.right");
    Context::Root().SetItem("dialog.tut.isSmall", 0);
    auto& conversation = Open<TutorialConversationDialogController>("Conversation");
    const auto seen = [&] {
        Stage.Frames(60);
        auto* figure = conversation.Object().FindChild("Large/RightSide/RightFigure");
        return figure ? figure->Get<TextureWidget>()->GetTexture() : nullptr;
    };
    side.SetItem("person", "sybil");
    side.SetItem("text", "One.");
    const Ref<Texture> calm = seen();
    ASSERT_TRUE(calm);
    side.SetItem("text", "Two.");
    side.SetItem("mood", "strong");  // some servers send this value last
    const Ref<Texture> strong = seen();
    EXPECT_TRUE(strong && strong != calm);
    side.SetItem("mood", "portrait");
    side.SetItem("text", "Three.");
    EXPECT_EQ(seen(), calm);
}

// After another person has spoken, the same task can come again, and must be shown again.
TEST_F(TutorialTest, ARepeatedTaskIsShownAgain) {
    Context& node = *Context::Root().Get("dialog.tut");
    for (const char* side : {"left", "right"}) node.SetItem(std::string(side) + ".text", " ");
    node.SetItem("isSmall", 1);
    auto& conversation = Open<TutorialConversationDialogController>("Conversation");
    const auto say = [&](const char* side, const char* line) {
        node.SetItem(std::string(side) + ".text", line);
        Stage.Frames(2);
        const SceneObject* task = conversation.Object().FindChild("Small/Task");
        return task->IsActiveInHierarchy() ? task->Get<Label>()->ProcessedText() : "";
    };
    EXPECT_EQ(say("left", "Tap the mine."), "Tap the mine.");
    say("left", " ");
    EXPECT_EQ(say("right", "Not that one."), "Not that one.");
    say("right", " ");
    EXPECT_EQ(say("left", "Tap the mine."), "Tap the mine.");
}

// The last speaker may still be visible with the last text. The sound of a speaker must only be played for a new text.
TEST_F(TutorialTest, ASpeakersSoundIsPlayedOnlyForNewTexts) {
    AudioEngine::Inst().Init();
    Context& node = *Context::Root().Get("dialog.tut");
    for (const char* side : {"left", "right"}) node.SetItem(std::string(side) + ".text", " ");
    Open<TutorialConversationDialogController>("Conversation");
    const auto sounds = [] { return AudioEngine::Inst().GetChannelInfo(1) + AudioEngine::Inst().GetChannelInfo(2); };
    const auto count = [&](std::string_view bank) {
        const std::string all = sounds();
        size_t found = 0;
        for (size_t at = all.find(bank); at != all.npos; at = all.find(bank, at + 1)) ++found;
        return found;
    };
    const auto say = [&](const char* side, int speaker, const char* line) {
        node.SetItem(std::string(side) + ".character", speaker);
        node.SetItem(std::string(side) + ".text", line);
        Stage.Frames(2);
    };
    say("left", 6, "They are here.");
    const size_t first = count(": uitextivra");
    EXPECT_GT(first, 0u) << sounds();
    say("right", 7, "Let them attack");
    EXPECT_GT(count(": uitextburr"), 0u) << sounds();
    EXPECT_EQ(count(": uitextivra"), first) << "an old text must not play its sound again";
    AudioEngine::Inst().Dispose();
    AudioEngine::RecreateSingleton();
}

TEST_F(TutorialTest, AScriptsQuestionHasItsOwnButtons) {
    Context& node = *Context::Root().Get("dialog.question");
    node.SetItem("title", "Ready?");
    node.SetItem("desc", "It may hurt.");
    node.SetItem("buttons", "Go:yes,Not now:no:Red,Ask Burr:burr,Ask Rhea:rhea,Ask Hadrin:hadrin");
    node.SetItem("scriptId", "ask");
    node.SetItem("defaultBtn", "no");
    auto& popup = Open<DialogController>("ScriptedPopup");
    popup.Object().Get<ContextPathComponent>()->SetPath("/dialog.question");
    popup.InitScriptDialog();
    Stage.Frames(20);
    EXPECT_TRUE(ScriptIDRegistry::Inst().GetObject("ask.yes") && ScriptIDRegistry::Inst().GetObject("ask.no"));
    EXPECT_TRUE(popup.IsDismissable) << "the Back key must close the question";
    const Rect window = popup.Object().Get<Widget>()->WorldRect();
    for (Button* button : popup.Object().GetAllInSubtree<Button>()) {
        const Rect place = button->Object().Get<Widget>()->WorldRect();
        EXPECT_EQ(place.Intersection(window).Size(), place.Size())
            << button->Object().Name() << " reaches out of the window";
    }

    auto& empty = Open<DialogController>("ScriptedPopup");
    empty.InitScriptDialog();
    EXPECT_TRUE(empty.IsDisposed()) << "a popup without buttons must not stay, since nobody could close it";
}

}  // namespace
}  // namespace qd
