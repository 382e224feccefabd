// Tests which parts the player can find for which ship or building.
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Ships/PartCatalogue.h"
#include "Game/Data/GameState.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

// Each part differs in the slots that it fits and in one more property, which is its tag, a
// restriction or its origin. The suffix "_01" belongs to the type, while the lists show the
// category without it.
struct PartCatalogueTest : BaseTest {
    PartCatalogueTest() {
        const struct {
            const char *Type, *Slots, *Key, *Value;
        } PARTS[] = {
            {"Lance", "LB", "tag", "Weapon"},
            {"Mortar", "HB", "tag", "Weapon"},
            {"Plate", "AM", "tag", "Armor"},
            {"Pearl", "AM", "equipFactionRestriction", "IVRA"},
            {"Siege", "LB,HB", "equipHullCategoryRestriction", "destroyer,cruiser"},
            {"Secret", "LB", "creatorType.tag", "Blueprint"},
            {"Relic", "AM", "tag", "PersistentComponent"},
        };

        for (const auto& part : PARTS) {
            const std::string type = std::string(part.Type) + "_01";
            Define(type, {{"equipSlotRestriction", part.Slots}, {part.Key, part.Value}});
            State->Lists().ShipEquipmentList.push_back(type);
        }
        // A second Define adds to the first, so Secret is now a weapon and still comes from a
        // blueprint.
        Define("Secret_01", {{"tag", "Weapon"}});
        Define("Flak_01", {{"tag", "Weapon"}, {"equipSlotRestriction", "MW"}, {"equipCategoryRestriction", "turret"}});
        // Buildings have a list of their own. Plate is in both lists, but Pearl is only in that
        // for ships, so the bridge doesn't get it despite its AM slot.
        State->Lists().ModuleComponentList = {"Flak_01", "Plate_01"};
        // LB and AM admit Lance and Plate. Siege would fit LB but is kept for destroyers and
        // cruisers, and Pearl needs the faction IVRA.
        Define(
            "Frigate", {{"tag", "Hull"}, {"hullCategory", "frigate"}, {"faction", "Rebel"}, {"slots", "LB_01,AM_01"}});
        Define("Destroyer",
            {{"tag", "Hull"}, {"hullCategory", "destroyer"}, {"faction", "IVRA"}, {"slots", "HB_01,AM_01"}});
        Define("Turret", {{"tag", "Module"}, {"equipCategory", "turret"}, {"slots", "MW_01"}});
        // The bridge has the slot for Flak but the wrong category, so only Plate remains for it.
        Define("Bridge", {{"tag", "Module"}, {"equipCategory", "bridge"}, {"slots", "MW_01,AM_01"}});
        for (const char* line : {"t,50,Frigate", "t,51,Destroyer", "t,52,Turret", "t,53,Bridge"})
            EXPECT_EQ(Tell(line), "taken") << line;
    }

    std::string ListFor(const char* id) const {
        std::string text;
        for (const GenericCategory& kind : PartCatalogue::ListFor(*Ref(Base->FindObj<BaseObjectController>(id))))
            text += (text.empty() ? "" : " ") + kind.Category;
        return text;
    }

    const Ref<GameState> State = New<GameState>();
};

}  // namespace

TEST_F(PartCatalogueTest, ListsThePartsThatFitEachHull) {
    // For each row, the parts that are listed for a frigate, a destroyer, a turret and the bridge.
    const struct {
        const char *Player, *Owns;
        const char* Lists[4];
    } ROWS[] = {
        {"a new player", "", {"Lance Plate", "Mortar Plate Pearl Siege", "Flak", "Plate"}},
        {"a player with a piece of a blueprint", "objects.BLU_Secret_01.instance.curPieces",
            {"Lance Plate Secret", "Mortar Plate Pearl Siege", "Flak", "Plate"}},
        {"a player with a relic", "objects.Relic_01.cur",
            {"Lance Plate Relic", "Mortar Plate Pearl Siege Relic", "Flak", "Plate"}},
    };

    for (const auto& row : ROWS) {
        if (*row.Owns) Context::Root().SetItem(row.Owns, 1);
        for (int i = 0; i < 4; ++i)
            EXPECT_EQ(ListFor(ToText(50 + i).c_str()), row.Lists[i]) << row.Player << ", " << 50 + i;
        // Takes the possession away again, or Secret would also be listed in the row with the
        // relic.
        if (*row.Owns) Context::Root().SetItem(row.Owns, 0);
    }
    // Secret is hidden again by now, as its pieces are back at 0. It returns because the object 70
    // sits in the ship's slot LB_01.
    for (const char* line : {"t,70,Secret_01", "e,50,LB_01,70"}) EXPECT_EQ(Tell(line), "taken") << line << Log.Lines();
    EXPECT_EQ(ListFor("50"), "Lance Plate Secret") << "a part that the ship already has must be listed";
}

}  // namespace qd
