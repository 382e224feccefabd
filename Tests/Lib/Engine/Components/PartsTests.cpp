#include "Lib/Engine/GameData/Context.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Slider.h"
#include "Platform/Widgets/Theme.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

// The shared parts, as content puts them together, under a hand.
TEST(Parts, AnswerTheHand) {
    Context::Init();
    Assets::SetFolder("Content");
    Theme::Forget();
    InterfaceStage stage;
    const Template* sample = Template::Find("Samples/Shipyard");
    ASSERT_TRUE(sample);
    const SceneObject& yard = sample->Instantiate(stage.Root.Get());
    stage.Frame();

    auto& field = *yard.GetBelow<InputField>();
    const Vector2 place = field.Object().Get<Widget>()->WorldRect().Center();
    stage.Tap(place);
    stage.Type(0, "Lance");
    EXPECT_EQ(field.GetValue(), "Lance");

    auto& list = *yard.GetBelow<ScrollView>();
    const Vector2 middle = list.Object().Get<Panel>()->WorldRect().Center();
    const float start = list.Object().LocalPosition().y;
    stage.Drag(middle, middle + Vector2(0, 60), 12);
    EXPECT_NEAR(list.Object().LocalPosition().y, start + 55, 6);       // but for the first few units
    EXPECT_EQ(list.VerticalBar()->GetValue(), list.Position().y);
    stage.Release(middle + Vector2(0, 60));

    for (Slider* slider : yard.GetAllBelow<Slider>()) {
        if (dynamic_cast<ScrollBar*>(slider)) continue;
        const Rect rect = slider->Object().Get<Widget>()->WorldRect();
        stage.Drag({rect.x + 4, rect.Center().y}, {rect.Max().x, rect.Center().y});
        EXPECT_EQ(slider->GetValue(), 1);
        stage.Release({rect.Max().x, rect.Center().y});
    }
    Assets::SetFolder("");
    Theme::Forget();
    Template::ForgetAll();
}

}  // namespace qd
