/*
 * Checks that time discounts change the cost.Time and cost.Coins of item definitions and leave no
 * trace once they end. The fixture puts a simple coin formula in place, then creates the object
 * that keeps the prices up to date. The test writes definitions, announces and ends modifiers
 * through CostModifier, and after each step compares the definitions with prices it works out from
 * its own list of active discounts.
 */
#include "Game/Doors/RootView.h"
#include "Game/Utils/Prices/DefinitionDiscounts.h"
#include "Platform/Base/Random.h"
#include "Tests/Game/Utils/NoModifiers.h"
#include <gtest/gtest.h>

namespace qd {

static int CoinsForTest(float time, float) { return static_cast<int>(time) / 10; }

struct DefinitionDiscountsTest : testing::Test {
    DefinitionDiscountsTest() {
        ResetModifiers();
        doors::RootView::CalculateInstantCost.SetFunction<&CoinsForTest>();
        Prices = New<DefinitionDiscounts>();
    }

    ~DefinitionDiscountsTest() override {
        Prices->Dispose();
        doors::RootView::CalculateInstantCost.Clear();
        Context::ResetStaticDataContext();
    }

    Ref<DefinitionDiscounts> Prices;
};

// Begins, ends and repeats discounts at random. Each price must be the normal price times the best discount of its
// kind, and in the end all must be normal again.
TEST_F(DefinitionDiscountsTest, PricesUseTheBestDiscountOfTheirKind) {
    // Level 1 makes a Production item a "build" and level 2 an "upgrade"; for Tech the category
    // ends in the techType. HullA has no category and lies outside the indices 0 to 4 drawn below,
    // so its price must never change.
    static constexpr struct {
        std::string_view Id, Tag, TechType, Category;
        int Level, Seconds;
    } ITEMS[] = {
        {"MineA", "Production", "", "build", 1, 1801},
        {"MineB", "Production", "", "upgrade", 2, 3600},
        {"RES_A", "Tech", "NAL", "researchNAL", 0, 77},
        {"RES_B", "Tech", "WEL", "researchWEL", 0, 900},
        {"RECIPE_A", "Recipe", "", "craft", 0, 55},
        {"HullA", "Hull", "", "", 1, 500},
    };

    Context& root = Context::Root();
    for (const auto& item : ITEMS) {
        Context& definition = *root.Get("objects." + std::string(item.Id));
        definition.SetItem("tag", item.Tag);
        definition.SetItem("techType", item.TechType);
        definition.SetItem("level", item.Level);
        definition.SetItem("cost.Time", item.Seconds);
        definition.SetItem("cost.Coins", item.Seconds / 10);
    }
    // The fixed seed gives the same sequence in each run, so a failure at some step can be
    // repeated.
    Random random(7);
    std::map<int, std::pair<std::string, float>> active;
    // The category is read from the entry before the entry is erased; the comma operator keeps
    // this order.
    const auto end = [&](int id) {
        CostModifier::Inst().OnModifierEnd(active[id].first, "", "mods.m" + ToText(id), "time"), active.erase(id);
    };
    for (int step = 0; step < 500; ++step) {
        const int id = random.Range(0, 9);
        const std::string place = "mods.m" + ToText(id);
        if (active.contains(id)) end(id);
        else {
            const std::string category(ITEMS[static_cast<size_t>(random.Range(0, 4))].Category);
            const float multiplier = static_cast<float>(random.Range(1, 9)) / 8;  // some also make the work longer
            root.SetItem(place + ".multiplier", multiplier);
            root.SetItem(place + ".time", multiplier);
            // A modifier may be announced twice but is ended only once, so the second announcement
            // must not count as another discount.
            for (int told = random.Range(1, 2); told > 0; --told)
                CostModifier::Inst().AddActivityModifier(
                    {.category = category, .currency = "time", .contextPath = place});
            active[id] = {category, multiplier};
        }
        for (const auto& item : ITEMS) {
            // 2 stands for no discount, since the largest multiplier is 9 / 8. With 3/8 and 9/8
            // active for "build", MineA needs ceil(1801 * 0.375) = 676 seconds and 67 coins; with
            // 9/8 alone it needs 2027 and 202.
            float best = 2;
            for (const auto& [other, modifier] : active)
                if (modifier.first == item.Category) best = std::min(best, modifier.second);
            const int expected = best == 2 ? item.Seconds
                                           : static_cast<int>(std::ceil(best * static_cast<float>(item.Seconds)));
            const Context& definition = *root.Exists("objects." + std::string(item.Id));
            ASSERT_EQ(definition.GetValueOrElse("cost.Time", 0), expected) << item.Id << " at " << step;
            ASSERT_EQ(definition.GetValueOrElse("cost.Coins", 0), expected / 10) << item.Id << " at " << step;
        }
    }
    while (!active.empty()) end(active.begin()->first);
    for (const auto& item : ITEMS) {
        const Context& definition = *root.Exists("objects." + std::string(item.Id));
        EXPECT_EQ(
            definition.Process("[cost.Time] [cost.Coins]"), ToText(item.Seconds) + " " + ToText(item.Seconds / 10));
        // Nothing may stay under baseCost after the last discount; -1 is the fallback for a
        // missing value.
        EXPECT_EQ(definition.GetValueOrElse("baseCost.cost.Time", -1), -1) << item.Id;
    }
}

}  // namespace qd
