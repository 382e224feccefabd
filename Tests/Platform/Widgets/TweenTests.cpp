#include "Platform/Widgets/Tween.h"
#include "Platform/Widgets/WidgetAnimator.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

static std::string sTweened;

// Records when a tween ends, in which direction and at which value. It can also play the tween backwards once.
struct TweenEar : ZelObject {
    explicit TweenEar(AlphaTween& tween) : Heard(&tween) { tween.OnFinished.Add<&TweenEar::OnFinished>(this); }

    void OnFinished() {
        sTweened += (Heard->IsForward() ? "there " : "back ") + ToText(Heard->GetValue()) + " ";
        if (std::exchange(SendsBack, false)) Heard->PlayBackward();
    }

    WeakRef<AlphaTween> Heard;
    bool SendsBack = false;
};

// A tween from 0 to 1 in one second. Each row has its value after each quarter of a second, and the recorded events.
TEST(Tween, PlaysForwardBackwardAndWithDelays) {
    using Act = void (*)(AlphaTween& tween, TweenEar& ear);

    const struct {
        std::string_view What;
        Act Do;
        std::string_view Values, Heard;
    } ROWS[] = {
        // clang-format off
        {"forward", [](AlphaTween& t, TweenEar&) { t.PlayForward(); }, "0 0.25 0.5 0.75 1 1", "there 1 "},
        {"to where it stands already", [](AlphaTween& t, TweenEar&) { t.SetFactor(1); t.PlayForward(); }, "1 1 1 1 1 1", "there 1 "},
        {"backward from the start", [](AlphaTween& t, TweenEar&) { t.PlayBackward(); }, "0 0 0 0 0 0", "back 0 "},
        {"from the middle, back", [](AlphaTween& t, TweenEar&) { t.SetFactor(0.5f); t.PlayBackward(); }, "0.5 0.25 0 0 0 0", "back 0 "},
        // clang-format on
        {"there and back in the handler",
            [](AlphaTween& t, TweenEar& e) {
                t.SetFactor(0.75f);
                e.SendsBack = true;
                t.PlayForward();
            },
            "0.75 1 1 0.75 0.5 0.25", "there 1 "},
        // clang-format off
        {"in no time", [](AlphaTween& t, TweenEar&) { t.SetDuration(0); t.PlayForward(); }, "1 1 1 1 1 1", "there 1 "},
        {"after a delay", [](AlphaTween& t, TweenEar&) { t.SetDelay(0.5f); t.PlayForward(); }, "0 0 0 0.25 0.5 0.75", ""},
        {"along a curve", [](AlphaTween& t, TweenEar&) { t.SetCurve(Curve::Linear(0, 0, 0.5f, 1)); t.PlayForward(); }, "0 0.5 1 1 1 1", "there 1 "},
        {"from what is there", [](AlphaTween& t, TweenEar&) { t.SetValue(0.5f); t.PlayTo(0, 0.5f); }, "0.5 0.25 0 0 0 0", "there 0 "},
        {"its object is off meanwhile", [](AlphaTween& t, TweenEar&) { t.PlayForward(); t.Object().SetActive(false); }, "0 0 0 0 0 0", ""},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.What);
        InterfaceStage stage;
        SceneObject& object = stage.Add("Fading", {}, {10, 10});
        object.Get<Widget>()->SetAlpha(0);
        auto& tween = object.Add<AlphaTween>();
        tween.SetEnabled(false);
        tween.SetTo(1);
        const auto ear = New<TweenEar>(tween);
        sTweened.clear();
        row.Do(tween, *ear);
        std::string values;
        for (int i = 0; i < 6; ++i) {
            stage.Frame(0.25);
            values += (i ? " " : "") + ToText(object.Get<Widget>()->Alpha());
        }
        EXPECT_EQ(values, row.Values);
        EXPECT_EQ(sTweened, row.Heard);
    }
}

TEST(WidgetAnimator, AnimatesTheTargetsOfItsClip) {
    InterfaceStage stage;
    SceneObject& toast = stage.Load(
        R"({"size": [50, 50], "children": [{"id": "Icon", "size": [10, 10]}], "components": [{"is": "WidgetAnimator", "StartsWith": "In",
        "Clips": [{"Name": "In", "Length": 1, "Tracks": [{"Keys": [[0, 0], [1, 1]]}, {"Target": "#Icon", "Moves": "X", "Keys": [[0, 40], [1, 0]]},
                                                         {"Target": "#Icon", "Moves": "ACTIVE", "Keys": [[0, 0], [1, 1]]}]}]}]})");
    stage.Frame();
    EXPECT_FALSE(toast.FindChild("Icon")->IsActive());
    stage.Frame(0.75);
    EXPECT_EQ(toast.Get<Widget>()->Alpha(), 0.75f);
    EXPECT_EQ(toast.FindChild("Icon")->LocalPosition().x, 10);
    EXPECT_TRUE(toast.FindChild("Icon")->IsActive());
}

}  // namespace qd
