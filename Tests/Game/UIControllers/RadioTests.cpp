#include "Game/UIControllers/Common/Radio/RadioButtonList.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

TEST(RadioTest, OneButtonIsSelectedAtATime) {
    DialogStage stage(800, 600, DialogStage::Texts::NONE);
    auto& list = *stage.Show("Samples/Choices").GetInSubtree<RadioButtonList>();

    struct Listener : Disposable {
        void OnSelected(std::string_view identifier) { (Told += identifier) += ' '; }

        std::string Told;
    };

    const auto listener = New<Listener>();
    list.OnItemSelected.Add<&Listener::OnSelected>(listener.Get());
    const auto selected = [&] {
        std::string all;
        for (int i = 0; i < list.GetRadioButtonListLength(); ++i)
            all += list.GetButtonById(i)->Button()->Selected() ? 'X' : '-';
        return all + " " + list.SelectedItem();
    };
    EXPECT_EQ(selected(), "-X-- level") << "the button that the template names must be selected";
    stage.Press("Mass");
    EXPECT_EQ(selected(), "--X- mass");
    stage.Press("Mass");
    stage.Press("Off");
    EXPECT_EQ(selected(), "--X- mass");
    EXPECT_EQ(listener->Told, "mass mass ") << "a selected button must report each press, a disabled one none";

    list.SelectButtonByIdentifier("NAME");
    EXPECT_EQ(selected(), "X--- name");
    ASSERT_TRUE(list.AddButton("By age", "age"));
    stage.Frames();
    EXPECT_EQ(stage.TextOf("RadioButton(Clone)"), "By age");
    stage.Press("RadioButton(Clone)");
    EXPECT_EQ(selected(), "----X age");
    EXPECT_EQ(listener->Told, "mass mass age ") << "only selections by the player must be reported";
}

}  // namespace qd
