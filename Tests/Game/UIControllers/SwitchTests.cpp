#include "Game/UIControllers/Common/Switches/SwitchCategory.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

struct SwitchTest : testing::Test {
    std::string Chosen() {
        std::string names;
        for (ContextSwitch* entry : Hangar.GetAllInSubtree<ContextSwitch>(Inactive::INCLUDE))
            if (entry->Selected()) names += Context::Root().GetValueOrElse(entry->ContextPath() + ".name", "") + " ";
        return names;
    }

    static std::string Names(const SwitchGroup& group) {
        std::string names;
        for (const auto& entry : group.Switches())
            names += Context::Root().GetValueOrElse(entry->ContextPath() + ".name", "") + " ";
        return names;
    }

    DialogStage Stage{1280, 800};
    SceneObject& Hangar = Stage.Show("Samples/Hangar");
    SwitchCategoryManager& Modules = *Hangar.GetInSubtree<SwitchCategoryManager>();
    SwitchGroup& Formations = *Stage.Find("Formations")->Get<SwitchGroup>();
};

TEST_F(SwitchTest, OneEntryOfAllSectionsIsSelected) {
    EXPECT_EQ(Chosen(), "Gun tower Wedge ") << "the first entry of each list must be selected at the start";
    EXPECT_EQ(Stage.TextOf("Details/Title"), "Gun tower");
    ContextSwitch* mine = Modules.GetSwitch("Mines", "1");
    ASSERT_TRUE(mine);
    Stage.Stage.Tap(mine->Object().Get<Widget>()->WorldRect().Center());
    Stage.Frames(2);
    EXPECT_EQ(Chosen(), "Rads mine Wedge ") << "a tap must not change the other list";
    EXPECT_EQ(Stage.TextOf("Details/Title"), "Rads mine");
    EXPECT_EQ(Modules.GetSelectedSwitch(), mine);
    EXPECT_FALSE(Modules.AddSwitch("Mines", "/sample.hangar.mines.1")) << "an entry must not be added twice";
    Modules.DeselectAll();
    EXPECT_EQ(Chosen(), "Wedge ");
}

TEST_F(SwitchTest, TwoQuickClicksAreADoubleClick) {
    struct Listener : Disposable {
        void OnClicked(ContextSwitch& entry) { (Told += "click ") += entry.SwitchId() + " "; }

        void OnDoubleClicked(ContextSwitch& entry) { (Told += "double ") += entry.SwitchId() + " "; }

        std::string Told;
    };

    const auto listener = New<Listener>();
    Formations.OnSwitchClicked.Add<&Listener::OnClicked>(listener.Get());
    Formations.OnSwitchDoubleClicked.Add<&Listener::OnDoubleClicked>(listener.Get());
    ContextSwitch& wall = *Formations.GetSwitchByString("1");
    wall.OnSwitchClicked();
    wall.OnSwitchClicked();
    Stage.Stage.Time.Advance(1);
    TimeManager::Update();
    wall.OnSwitchClicked();
    EXPECT_EQ(listener->Told, "click 1 double 1 click 1 ");
}

TEST_F(SwitchTest, ReloadingKeepsRowsThatAreStillListed) {
    const Ref<ContextSwitch> ring = Formations.GetSwitchByString("2"), wedge = Formations.GetSwitchByString("0");
    Formations.SelectSwitchByString("2");
    Formations.InitSwitchesFromData({"/sample.hangar.chosen.2", "/sample.hangar.mines.0", "/sample.hangar.chosen.2"});
    Stage.Frames(2);
    EXPECT_EQ(Names(Formations), "Ring Ore mine ");
    EXPECT_EQ(Formations.GetSwitchByString("2"), ring.Get());
    EXPECT_FALSE(wedge) << "the row of an entry that isn't listed any more must be gone";
    EXPECT_EQ(Formations.GetSelectedSwitch(), ring.Get())
        << "the first entry must be selected if the selected one is gone";
    EXPECT_GT(ring->Object().LocalPosition().y, Formations.GetSwitchByString("0")->Object().LocalPosition().y);
    Formations.InitSwitchesFromData({});
    EXPECT_FALSE(Formations.GetSelectedSwitch());
    Formations.SelectSwitch(3);
    Formations.SelectSwitchByString("none");
}

TEST_F(SwitchTest, SectionsCanBeCollapsed) {
    const auto top = [&](std::string_view section) {
        return Modules.GetCategory(section)->Object().Get<Widget>()->WorldRect().Max().y;
    };
    const float open = top("Mines");
    Modules.GetCategory("Defence")->Collapse();
    Stage.Frames(30);
    EXPECT_FALSE(Modules.GetSwitch("Defence", "0")->Object().IsActiveInHierarchy());
    EXPECT_NEAR(top("Mines") - open, 2 * 92, 1);
    Modules.GetCategory("Defence")->Collapse();
    Stage.Frames(1);
    Modules.GetCategory("Defence")->Collapse();  // closes it again at once
    Stage.Frames(30);
    EXPECT_FALSE(Modules.GetSwitch("Defence", "0")->Object().IsActiveInHierarchy());
    Modules.GetCategory("Defence")->Collapse();
    Stage.Frames(30);
    EXPECT_TRUE(Modules.GetSwitch("Defence", "0")->Object().IsActiveInHierarchy());
    EXPECT_EQ(top("Mines"), open);
}

}  // namespace qd
