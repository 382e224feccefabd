#include "Game/Utils/Stats/SlotRules.h"
#include "Platform/Base/Text.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace qd {
namespace {

struct SlotRulesTest : testing::Test {
    SlotRulesTest() {
        Context::Init();
        for (const char* slot : {"LB", "HB"}) {
            Set(slot, "isWeaponSlot", 1);
            Set(slot, "shipFactoryTabGroup", "Weapons");
        }
        Set("AM", "shipFactoryTabGroup", "Armor");
        Set("HI", "shipFactoryTabGroup", "Shields");
    }

    ~SlotRulesTest() override { Context::Init(); }

    static void Set(const std::string& type, const std::string& key, ContextValue value) {
        Context::Root().SetItem("objects." + type + "." + key, std::move(value));
    }

    static const Context& Item(const std::string& type) { return *Context::Root().Exists("objects." + type); }

    // Reads slots from a text such as "LB:Gun AM: HI:".
    static std::vector<FittedSlot> Slots(std::string_view text) {
        std::vector<FittedSlot> slots;
        for (const std::string_view one : Split(text, ' '))
            slots.push_back({ToText(slots.size()), std::string(one.substr(0, one.find(':'))),
                std::string(one.substr(one.find(':') + 1))});
        return slots;
    }
};

}  // namespace

TEST_F(SlotRulesTest, FindsASlotForAnItem) {
    Set("Gun", "equipSlotRestriction", "LB,HB");

    const struct {
        const char* Slots;
        int Place, First;
    } ROWS[] = {{"AM: LB: HB:", 1, 1}, {"LB:X HB:", 1, 1}, {"LB:X AM: HB:X", 2, 1}, {"AM:", -1, 0}, {"AM:X HI:", -1, 1},
        {"HI: AM:", -1, 1}};

    for (const auto& row : ROWS) {
        EXPECT_EQ(SlotRules::FindFor(Slots(row.Slots), Item("Gun")), row.Place) << row.Slots;
        EXPECT_EQ(SlotRules::FindFirst(Slots(row.Slots), false), row.First) << row.Slots;
    }
    Set("Hull", "slots", "LB_01,XX_01,AM_01");
    const auto slots = SlotRules::SlotsOf(Item("Hull"));
    ASSERT_EQ(slots.size(), 2) << "hidden weapons must have no slot";
    EXPECT_TRUE(slots[1].Id == "AM_01" && slots[1].Type == "AM" && !slots[1].IsInside);
    Set("Large", "slots", "LB_01,LB_02,LB_03,LB_04,LB_05,LB_06,LB_07,AM_01,HI_01");
    EXPECT_TRUE(SlotRules::SlotsOf(Item("Large"))[7].IsInside);
}

TEST_F(SlotRulesTest, ATurretDeterminesTheFireArcsOfAWeapon) {
    for (const char* slot : {"LB", "HB", "AM"}) Set(slot, "tag", "TurretInfo");
    Set("LB", "arc", 120.f);
    Set("HB", "numArcs", 2);
    for (const auto& [key, value] :
        {std::pair("arc", 90.f), std::pair("direction", 45.f), std::pair("arc2", 60.f), std::pair("direction2", -45.f)})
        Set("HB", key, value);
    Set("Gun", "rangeMin", 100);
    Set("Gun", "rangeMax", 700);
    Set("Hull", "weaponSlotOverrides", "none,LB_02:HB");

    const struct {
        FittedSlot Slot;
        const char* Arcs;
    } ROWS[] = {{{"LB_01", "LB", "Gun"}, "120 to 0, 100-700; "}, {{"LB_01", "LB"}, "120 to 0, 0-0; "},
        {{"LB_02", "LB", "Gun"}, "90 to 45, 100-700; 60 to -45, 100-700; "}, {{"AM_01", "AM"}, ""},
        {{"XX_01", "XX"}, ""}};

    for (const auto& row : ROWS) {
        std::string text;
        for (const FireArc::Weapon& arc : SlotRules::ArcsOf(Item("Hull"), row.Slot))
            text += fmt::format("{} to {}, {}-{}; ", arc.Arc, arc.Direction, arc.RangeMin, arc.RangeMax);
        EXPECT_EQ(text, row.Arcs) << row.Slot.Id;
    }
    Set("LB", "arc", 1e30f);
    EXPECT_EQ(SlotRules::ArcsOf(Item("Hull"), {"LB_01", "LB"})[0].Arc, 360) << "drawing it would take all memory";
}

// For each row, a weapon, a special item, and what their slots must show.
TEST_F(SlotRulesTest, SpecialItemsBoostOnlyTheirKindOfWeapon) {
    using enum SlotRules::Boost;

    const struct {
        const char* Weapon;
        const char* WeaponType;
        const char* Kind;
        const char* Special;
        const char* SpecialType;
        SlotRules::Boost OnWeapon, OnSpecial;
    } ROWS[] = {
        {"grav", "", "projectile", "grav", "", NORMAL, NORMAL},
        {"grav", "", "projectile", "pyro", "", DISABLED, DISABLED},
        {"grav", "", "beam", "pyro,grav", "", NORMAL, NORMAL},
        {"grav", "range", "beam", "", "range", CATEGORY_TYPE_ONLY, CATEGORY_TYPE_ONLY},
        {"grav", "range", "beam", "grav", "speed", DISABLED, DISABLED},
        {"grav", "range", "beam", "grav", "range", NORMAL, NORMAL},
    };

    for (const auto& row : ROWS) {
        Set("Gun", "boostCategory", row.Weapon);
        Set("Gun", "boostCategoryType", row.WeaponType);
        Set("Gun", "weaponType", row.Kind);
        Set("Core", "boostCategory", row.Special);
        Set("Core", "boostCategoryType", row.SpecialType);
        const auto slots = Slots("LB:Gun SP:Core AM:");
        EXPECT_EQ(SlotRules::BoostOf(slots, 0), row.OnWeapon) << row.Special;
        EXPECT_EQ(SlotRules::BoostOf(slots, 1), row.OnSpecial) << row.Special;
        EXPECT_EQ(SlotRules::BoostOf(slots, 2), DISABLED);
    }
    Set("Core", "activeAbility_numCharges", 1);
    EXPECT_EQ(SlotRules::BoostOf(Slots("LB:Gun SP:Core"), 0), DISABLED)
        << "a special item with charges must boost nothing by itself";
}

}  // namespace qd
