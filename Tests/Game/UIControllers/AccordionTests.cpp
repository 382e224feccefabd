#include "Game/UIControllers/Common/Accordion/AccordionList.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

struct AccordionTest : testing::Test {
    // Returns a text such as "1+ 2-" with all entries that are open or still closing. "+" means that the content is
    // visible.
    std::string Open() {
        std::string names;
        for (AccordionListItem* item : List.Object().GetAllInSubtree<AccordionListItem>())
            if (item->IsOpen() || item->Object().Get<Widget>()->Height() > 76)
                names += item->RawName() + (item->mContent->Object().IsActive() ? "+ " : "- ");
        return names;
    }

    void Click(std::string_view name) {
        List.GetItemByName(name)->OnListItemClicked();
        Stage.Frames(20);
    }

    DialogStage Stage{1280, 800};
    SceneObject& Missions = Stage.Show("Samples/Missions");
    AccordionListManager& List = *Missions.GetInSubtree<AccordionListManager>();
};

TEST_F(AccordionTest, OneEntryIsOpenAtATime) {
    Stage.Frames(20);
    EXPECT_EQ(Open(), "1+ ") << "the first entry must be open at the start";
    EXPECT_EQ(List.GetItemByName("1")->Object().Get<Widget>()->Height(), 76 + 92 + 14);
    Click("3");
    EXPECT_EQ(Open(), "3+ ");
    Click("3");
    EXPECT_EQ(Open(), "");
    List.GetItemByName("2")->OnListItemClicked();
    Stage.Frames(3);
    List.GetItemByName("2")->OnListItemClicked();  // before the list is open
    Stage.Frames(3);
    Click("2");
    EXPECT_EQ(Open(), "2+ ");
    List.GetItemByName("4")->mInteractable = false;
    Click("4");
    EXPECT_EQ(Open(), "2+ ");
    Click("1");
    EXPECT_EQ(List.GetItemByName("1")->Object().Get<Widget>()->Height(), 76 + 92 + 14)
        << "the entry must have the same height as at the start";
}

TEST_F(AccordionTest, SeveralEntriesCanBeOpenAndFiltered) {
    List.mSingleSelection = false;
    Click("2");
    EXPECT_EQ(Open(), "1+ 2+ ");
    List.GetItemByName("1")->mFilterType = "build";
    List.GetItemByName("2")->mFilterType = "fight";
    const auto listed = [&] { return List.Object().GetAllInSubtree<AccordionListItem>().size(); };
    const size_t all = listed();
    List.FilterByType("fight");
    EXPECT_EQ(listed(), all - 1);
    List.FilterByType("build");
    EXPECT_EQ(listed(), all) << "a second call must end the filter, whatever its type";
    List.InitListFromData({"/sample.missions.5", "/sample.missions.2"});
    Stage.Frames(2);
    EXPECT_EQ(Open(), "2+ ") << "an entry that is still listed must stay open";
    EXPECT_EQ(listed(), 2u);
    EXPECT_EQ(List.GetSelectedItem(), List.GetItemByName("2"));
}

TEST_F(AccordionTest, ScrollsToTheEntryThatOpens) {
    Click("6");
    const Rect view = Missions.GetInSubtree<Panel>()->WorldRect(),
               entry = List.GetItemByName("6")->Object().Get<Widget>()->WorldRect();
    EXPECT_GE(entry.y, view.y - 1);
}

}  // namespace qd
