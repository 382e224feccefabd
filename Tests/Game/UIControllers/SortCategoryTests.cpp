#include "Game/UIControllers/Common/SortCategory.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Templates/TemplateReader.h"
#include <gtest/gtest.h>

namespace qd {

TEST(SortCategoryTest, SortsByEachRuleInTurn) {
    Context::Init();
    Context& root = Context::Root();

    const struct {
        const char* Name;
        int Level;
        const char* Hull;
        float Mass;
        const char* Captain;
    } SHIPS[] = {{"a", 3, "frigate", 9, "ada"}, {"b", 12, "corvette", 1, "Bo"}, {"c", 3, "carrier", 5, "cy"},
        {"d", 3, "frigate", 2, "Dan"}};

    for (const auto& ship : SHIPS) {
        const std::string path = std::string("/ships.") + ship.Name;
        root.SetItem(path + ".level", ship.Level);
        root.SetItem(path + ".type.hull", ship.Hull);
        root.SetItem(path + ".type.mass", ship.Mass);
        root.SetItem(path + ".captain", ship.Captain);
    }
    using Rule = SortRule;
    const auto rule = [](const char* name, Rule::ComparisonType comparison, bool descending = false) {
        Rule result;
        result.DataName = name;
        result.Comparison = comparison;
        result.Descending = descending;
        return result;
    };
    Rule byHull = rule("hull", Rule::ComparisonType::String);
    Rule byHullOrder = byHull;
    byHullOrder.UseSpecificOrdering = true;
    byHullOrder.customListType = Rule::FixedOrder::Hull;

    const struct {
        const char* Name;
        std::vector<Rule> Rules;
        const char* Order;
    } ROWS[] = {
        // clang-format off
        {"numbers are sorted by value", {rule("level", Rule::ComparisonType::Int, true)}, "bacd-"},
        {"texts are sorted by the alphabet", {byHull}, "cbad-"},
        {"capital and small letters are equal", {rule("captain", Rule::ComparisonType::String)}, "abcd-"},
        {"hulls are sorted by their own order", {byHullOrder}, "badc-"},
        {"a second rule decides between equals", {rule("level", Rule::ComparisonType::Int), rule("mass", Rule::ComparisonType::Float)}, "dcab-"},
        {"without a rule, the order stays", {}, "abcd-"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        SortCategory category;
        category.SortRules = row.Rules;
        // there is no first ship
        std::vector<std::string> paths = {"/ships.-", "/ships.a", "/ships.b", "/ships.c", "/ships.d"};
        std::vector<ListedItem> ships = ListedItem::At(paths);
        category.Sort(ships);
        std::string order;
        for (const ListedItem& ship : ships) order += ship.Path->back();
        EXPECT_EQ(order, row.Order);
    }
}

TEST(SortCategoryTest, SortsInvalidNumbersAsZero) {
    Context::Init();
    std::vector<std::string> paths;
    for (int i = 0; i < 100; ++i) {
        paths.push_back("/items." + std::to_string(i));
        Context::Root().SetItem(
            paths.back() + ".mass", i % 3 == 0 ? std::nanf("") : static_cast<float>(i * 7919 % 101 - 50));
    }
    SortRule byMass;
    byMass.DataName = "mass";
    SortCategory category;
    category.SortRules = {byMass};
    std::vector<ListedItem> items = ListedItem::At(paths);
    category.Sort(items);
    float last = -51;
    for (const std::string& path : ListedItem::PathsOf(items)) {
        const float mass = Context::Root().GetValueOrElse(path + ".mass", 0.0f), place = std::isnan(mass) ? 0 : mass;
        ASSERT_LE(last, place) << path;
        last = place;
    }
}

}  // namespace qd
