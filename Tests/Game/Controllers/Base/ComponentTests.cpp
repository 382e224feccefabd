#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/ComponentController.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct ComponentTest : BaseTest {
    template <class T> T& Make(const std::string& id, std::string_view kind,
        std::initializer_list<std::pair<std::string_view, ContextValue>> definition) {
        Define("T" + id, {{"tag", kind}});
        Define("T" + id, definition);
        return BaseTest::Make<T>(id, "T" + id, kind);
    }
};

struct Fitter : ZelObject {
    void OnChange(const EquipedComponent& last, const EquipedComponent& next) {
        const auto idOf = [](const EquipedComponent& entry) {
            return dynamic_cast<ObjectController&>(*entry.Component).Id();
        };
        Text += last.SlotId + ": " + idOf(last) + " for " + idOf(next) + "; ";
    }

    std::string Text;
};

}  // namespace

TEST_F(ComponentTest, OccupiesOneSlotAndReportsIt) {
    auto& tower = Make<ModuleController>("1", "Module", {});
    auto& shield = Make<ComponentController>("2", "Component", {{"type", "SHI_1"}, {"activeAbility_numCharges", 4}});
    auto& other = Make<ComponentController>("3", "Component", {{"type", "SHI_1"}, {"category", "ModuleSkin"}});
    EXPECT_TRUE(shield.IsShield() && !shield.IsModuleSkin() && other.IsModuleSkin());
    const auto fitter = New<Fitter>();
    tower.OnEquipmentChange.Add<&Fitter::OnChange>(fitter.Get());

    for (const char* line : {"e,1,SH_0,2", "e,1,SH_0,2", "e,1,SH_1,3"}) EXPECT_TRUE(tower.Dispatch(Split(line, ',')));
    EXPECT_EQ(fitter->Text, "") << "fitting the same part again must not be reported as a change";
    EXPECT_EQ(Context::Root().Process(
                  "[instances.base.1.slots.SH_0.Id] [instances.base.2.module.Id] [instances.base.2.slotId]"),
        "2 1 SH");
    EXPECT_EQ(tower.CreateEquipmentTally().at("SHI_1"), 2);
    EXPECT_EQ(ComponentController::GetEquippedListOfType(*Base, "SHI_1"), std::vector<std::string>{"instances.base.1"});

    EXPECT_TRUE(tower.Dispatch(Split("e,1,SH_0,3", ',')));
    EXPECT_EQ(fitter->Text, "SH_0: 2 for 3; ");
    const CapturedLog log;
    EXPECT_TRUE(tower.Dispatch(Split("e,1,SH_0,99", ',')));
    EXPECT_NE(log.Lines().find("Unable to find component '99'"), std::string::npos);
    EXPECT_EQ(tower.GetComponentInSlot("SH_0"), &other);

    for (const auto& [charges, progress] : {std::pair{1, "0.25"}, {-1, "1"}}) {
        shield.OnPropertySet("numCharges", charges);
        EXPECT_EQ(Context::Root().Process("[instances.base.2.chargeProgress]"), progress);
    }
}

TEST_F(ComponentTest, BoostersAffectOnlyTheirKindOfWeapon) {
    auto& tower = Make<ModuleController>("1", "Module", {});
    auto& gun = Make<WeaponComponentController>(
        "2", "Weapon", {{"rangeMax", 100.f}, {"boostCategory", "beam,light"}, {"boostCategoryType", "A"}});
    Make<ComponentController>("3", "Component", {{"category", "weaponbooster"}, {"weaponBoost_rangeMaxPercent", 0.1f}});
    Make<ComponentController>("4", "Component",
        {{"category", "weaponbooster"}, {"weaponBoost_rangeMaxPercent", 0.1f}, {"boostCategory", "heavy,beam"}});
    Make<ComponentController>(
        "5", "Component", {{"category", "weaponbooster"}, {"weaponBoost_rangeMax", 5.f}, {"boostCategoryType", "B"}});
    Make<ComponentController>(
        "6", "Component", {{"category", "weaponbooster"}, {"weaponBoost_rangeMax", 5.f}, {"boostCategoryType", "A"}});

    const struct {
        const char* Line;
        float Range;
    } ROWS[] = {
        {"e,1,W0,2", 100},
        {"e,1,B0,3", 110},
        {"e,1,B1,4", 119},
        {"e,1,B2,5", 119},
        {"e,1,B2,6", 124},
    };

    for (const auto& row : ROWS) {
        EXPECT_TRUE(tower.Dispatch(Split(row.Line, ',')));
        EXPECT_NEAR(gun.RangeMax, row.Range, 0.01) << row.Line;
        EXPECT_NEAR(tower.CurrentContext()->GetValueOrElse("rangeMax", 0.f), row.Range, 0.01) << row.Line;
    }
}

}  // namespace qd
