/*
 * Runs label components on a clock that the tests advance by hand and checks the text, alpha and
 * scale the labels end up with. The fixture loads a scene object from JSON whose context path is
 * "/news", so a component's "[text]" reads news.text and a test changes the label by changing that
 * value. Each Wait makes one time step and one frame, so a component sees exactly the steps a test
 * gives it.
 */
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Layout/TemplateLoader.h"
#include "Lib/Engine/Components/Values/TypingLabels.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

struct TypingLabelTest : testing::Test {
    TypingLabelTest() {
        Context::Init();
        for (int i = 0; i < 2; ++i) TimeManager::Update();
    }
    // The component must be a complete JSON object, as it is pasted into the list after the
    // context path. The object has already run 0.01 s when it is returned, which puts later
    // samples just past a whole interval and not right on it.
    SceneObject& Load(const std::string& component) {
        SceneObject& object = Stage.Load(R"({"id": "Text", "size": [300, 30], "label": {}, "components": [{"is": "ContextPathComponent", "Path": "/news"}, )" + component + "]}");
        Wait(0.01);
        return object;
    }
    void Wait(double seconds) {
        Stage.Time.Advance(seconds);
        TimeManager::Update();
        Stage.Frame(0);
    }
    CapturedLog Log;
    InterfaceStage Stage;
};

TEST_F(TypingLabelTest, TypesWithItsMarks) {
    Context::Root().Get("news")->SetPlainText("text", "[b]Hé[/b] yo");
    struct Listener : Disposable {
        void OnStarted() { Told += "started "; }
        void OnCompleted() { Told += "completed "; }
        std::string Told;
    };
    const auto listener = New<Listener>();
    SceneObject& object = Load(R"({"is": "ContextTypewriterEffect", "SourceText": "[text]", "TimeBetweenCharacters": 0.1})");
    auto& typing = *object.Get<ContextTypewriterEffect>();
    // The listener joins after Load, when typing has already begun, so the first round tells it
    // "completed " without "started ".
    typing.OnTypingStarted.Add<&Listener::OnStarted>(listener.Get());
    typing.OnTypingCompleted.Add<&Listener::OnCompleted>(listener.Get());
    std::vector<std::string> shown;
    for (int i = 0; i < 8; ++i) {
        if (const std::string& text = object.Get<Label>()->Text(); shown.empty() || shown.back() != text) shown.push_back(text);
        Wait(0.1);
    }
    // Samples are taken at 0.01, 0.11, 0.21 s and so on, and repeats are dropped. Marks take no
    // time of their own, the two-byte é comes as one character, and the space appears together
    // with the y.
    EXPECT_EQ(shown, (std::vector<std::string>{"", "[b]H", "[b]Hé", "[b]Hé[/b] y", "[b]Hé[/b] yo"}));
    EXPECT_EQ(listener->Told, "completed ");
    Context::Root().Get("news")->SetPlainText("text", "More");
    Wait(0.11);
    EXPECT_EQ(object.Get<Label>()->Text(), "M");
    typing.ForceComplete();
    typing.ForceComplete();
    EXPECT_EQ(object.Get<Label>()->Text(), "More");
    EXPECT_EQ(listener->Told, "completed started completed ");
}

TEST_F(TypingLabelTest, FadesToAnother) {
    Context::Root().SetItem("news.text", "One");
    SceneObject& object = Load(R"({"is": "ContextFadeInOutLabelComponent", "SourceText": "[text]", "FadeTime": 0.5})");
    const auto& label = *object.Get<Label>();
    for (int i = 0; i < 14; ++i) Wait(0.05);
    EXPECT_EQ(label.Text(), "One");
    EXPECT_EQ(label.Alpha(), 1);
    Context::Root().SetItem("news.text", "Two");
    // Half of the 0.5 s fade leaves alpha at 1 - 0.25 / 0.5 = 0.5, still with the old text.
    Wait(0.25);
    EXPECT_EQ(label.Text(), "One");
    EXPECT_NEAR(label.Alpha(), 0.5f, 0.01f);
    for (int i = 0; i < 24; ++i) Wait(0.05);
    EXPECT_EQ(label.Text(), "Two");
    EXPECT_EQ(label.Alpha(), 1);
    Context::Root().SetItem("news.text", "");
    for (int i = 0; i < 24; ++i) Wait(0.05);
    EXPECT_EQ(label.Alpha(), 0);
}

TEST_F(TypingLabelTest, LabelsShareTheirSize) {
    // The inactive "c" is only 5 wide: if it counted, the scale of "a" could not rise above 0.9 at
    // the end.
    SceneObject& object = Stage.Load(R"({"id": "Row", "components": [{"is": "ResizeLabelsComponent", "Labels": ["#a", "#b", "#c"]}], "children": [
        {"id": "a", "size": [100, 30], "label": {"Text": "Short"}}, {"id": "b", "size": [100, 30], "label": {"Text": "A text that is far too long for it"}}, {"id": "c", "active": false, "size": [5, 30], "label": {"Text": "Hidden"}}]})");
    Stage.Frame();
    const auto scale = [&](const char* name) { return object.FindChild(name)->Get<Label>()->ContentScale(); };
    EXPECT_LT(scale("b"), 0.8f);
    EXPECT_EQ(scale("a"), scale("b"));
    object.FindChild("b")->Get<Label>()->SetText("Short, too");
    Stage.Frame();
    EXPECT_GT(scale("a"), 0.9f);
}

TEST_F(TypingLabelTest, PartsFillTheirPlace) {
    SceneObject& object = Stage.Load(R"({"id": "Place", "size": [300, 200], "components": [{"is": "WidgetTemplateLoader", "Template": {"id": "Part", "size": [10, 10]}}]})");
    Stage.Frame();
    ASSERT_EQ(object.Children().size(), 1u);
    EXPECT_EQ(object.Children()[0]->Get<Widget>()->LocalRect().Size(), Vector2(300, 200));
    EXPECT_FALSE(object.Get<WidgetTemplateLoader>());
}

}  // namespace qd
