// Fits out a ship with a finger.
#include "Game/UIControllers/Common/PaperDoll/OutfitArea.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Tests/Support/DialogStage.h"

namespace qd {
namespace {

struct PaperDollTest : testing::Test {
    PaperDollTest() {
        Stage.Show("Samples/Factory");
        Stage.Frames(3);  // until the ship is loaded
        Area().OnEquip.Add<&Diary::OnEquip>(Heard.Get());
    }

    OutfitArea& Area() { return *Stage.Stage.Root->GetInSubtree<OutfitArea>(); }

    HullSlotGroup& Doll() { return *Stage.Stage.Root->GetInSubtree<HullSlotGroup>(); }

    static Vector2 Middle(const SceneObject& object) {
        const Rect place = object.Get<InterfaceElement>()->WorldRect();
        return place.Min() + place.Size() * 0.5f;
    }

    Vector2 PartInList(size_t index) {
        return Middle(Stage.Stage.Root->GetAllInSubtree<DynamicZelTableContextButton>().at(index)->Object());
    }

    Vector2 Slot(std::string_view id) { return Middle(Doll().FindSlot(id)->Object()); }

    std::string Drag(const Vector2& from, const Vector2& to) {
        Stage.Stage.Drag(from, to);
        Stage.Stage.Release(to);
        Stage.Frames(2);
        return std::exchange(Heard->Text, {});
    }

    struct Diary : ZelObject {
        void OnEquip(std::string_view slot, std::string_view item) {
            Text += std::string(slot) + ":" + std::string(item) + " ";
        }

        std::string Text;
    };

    DialogStage Stage{1280, 800};
    const Ref<Diary> Heard = New<Diary>();
};

}  // namespace

TEST_F(PaperDollTest, PartsCanBeDraggedToFittingSlots) {
    ASSERT_EQ(Doll().Shown().size(), 8u);
    EXPECT_EQ(Drag(PartInList(0), Slot("LB_04")), "LB_04:SampleTwin ");
    EXPECT_EQ(Drag(PartInList(0), Slot("LB_01")), "LB_01:SampleTwin ") << "the part must replace the one in the slot";
    EXPECT_EQ(Drag(PartInList(0), Slot("HB_01")), "") << "a part must not go into a slot of another kind";
    EXPECT_EQ(Drag(PartInList(0), Slot("LB_02")), "") << "nothing must change if the slot already has such a part";
    EXPECT_EQ(Drag(PartInList(0), PartInList(0) + Vector2(200, 10)), "")
        << "nothing must change if the part is dropped beside the slots";
    EXPECT_EQ(Drag(PartInList(0), PartInList(3)), "") << "a drag along the list must only scroll it";
    EXPECT_FALSE(Area().IsDragging());
    EXPECT_EQ(Drag(Slot("LB_02"), Slot("LB_04")), "LB_02: LB_04:SampleTwin ")
        << "the part must move from its slot to the free one";
    EXPECT_EQ(Drag(Slot("LB_02"), Slot("LB_01")), "LB_02: LB_01:SampleTwin LB_02:SampleLight ")
        << "both parts must change places";
    EXPECT_EQ(Drag(Slot("LB_02"), Slot("LB_02") + Vector2(20, 0)), "")
        << "nothing must change if the part is dropped on its own slot";
    EXPECT_EQ(Drag(Slot("LB_02"), Slot("HB_02")), "LB_02: ")
        << "a part must be removed if it is dropped on a slot of another kind";
    EXPECT_EQ(Drag(Slot("LB_02"), Vector2(0, 0)), "LB_02: ")
        << "a part must be removed if it is dropped outside the ship";
    Area().Equip("SampleTwin");
    EXPECT_EQ(std::exchange(Heard->Text, {}), "LB_04:SampleTwin ") << "the part must go into the free slot";
    EXPECT_EQ(Doll().SelectedSlot(), "LB_04");
}

TEST_F(PaperDollTest, ShowsThePartsAndSidesOfAShip) {
    Doll().SetPaperDollsSlotsContentFromTemplate({"LB_04:SampleSun", "XX_09:SampleSun", "nothing"});
    EXPECT_EQ(Doll().FindSlot("LB_04")->Slot().Item, "SampleSun");
    EXPECT_EQ(Doll().FindSlot("LB_01")->Slot().Item, "");
    Context::Root().SetItem("objects.SampleBastion.slots", "LB_01,LB_02,LB_03,LB_04,LB_05,LB_06,LB_07,AM_01,HI_01");
    Doll().SetPaperDollsSlotsContentFromTemplate({});
    EXPECT_EQ(Doll().Shown().size(), 7u);
    Stage.Frames(2);
    Stage.Press("Sides/Inside");
    EXPECT_EQ(Doll().Shown().size(), 2u) << "the inside of a large hull must show its own slots";
    EXPECT_EQ(Doll().SelectedSlot(), "AM_01") << "a slot of the visible side must be selected";
    Doll().SelectSlot("LB_03");
    EXPECT_EQ(Doll().Shown().size(), 7u) << "the ship must show the side of the selected slot";
}

TEST_F(PaperDollTest, MarksPartsThatThePlayerLacks) {
    Context::Root().SetItem("objects.SampleSun.tag", "PersistentWeapon");
    Context::Root().SetItem("objects.SampleSun.max", 5);
    Context::Root().SetItem("objects.SampleSun.cur", 3);
    Doll().SetPaperDollsSlotsContentFromTemplate(
        {"LB_01:SampleSun", "LB_02:SampleSun", "LB_03:SampleTwin", "LB_04:SampleSun"});
    std::string marked;
    for (const FittedSlot& slot : Doll().Slots())
        if (slot.IsTooMany) marked += slot.Id;
    EXPECT_EQ(marked, "LB_04") << "the player has enough parts for all slots but one";
}

TEST_F(PaperDollTest, MatchesItsReferencePicture) {
    auto* ship = Doll().m_Model.Get();
    const std::string hull = ship->Ship();
    ship->m_TurnSpeed = 0;
    ship->Unload();
    ship->Load(hull);  // the parts that it had at first
    Stage.Frames(30);
    Stage.ExpectPicture("factory");
}

}  // namespace qd
