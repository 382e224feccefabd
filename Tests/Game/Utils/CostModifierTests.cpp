#include "Platform/Base/Random.h"
#include "Tests/Game/Utils/NoModifiers.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

struct CostModifierTest : testing::Test {
    CostModifierTest() { ResetModifiers(); }

    ~CostModifierTest() override { Context::ResetStaticDataContext(); }

    static void Write(int id, std::string_view currency, float multiplier) {
        Context& record = *Context::Root().Get("mods.m" + ToText(id));
        record.SetItem("multiplier", multiplier);
        record.SetItem("modType", "VIPIncentives");
        record.SetItem(currency, multiplier);
    }

    int Price(std::string_view currency) {
        return CostModifier::Inst().ModifyCost(
            nullptr, *Context::Root().Get("panel"), currency, "build", currency, 100);
    }

    CapturedLog Log;
};

TEST_F(CostModifierTest, RestoresTheOriginalCosts) {
    Context& panel = *Context::Root().Get("panel");
    Write(1, "time", 0.5f);
    CostModifier::Inst().AddActivityModifier({.category = "build", .currency = "time", .contextPath = "mods.m1"});
    const auto reference = New<ModifiedCostReference>(panel);
    EXPECT_EQ(CostModifier::Inst().ModifyCost(reference.Get(), panel, "time", "build", "cost.Time", 7), 4);
    EXPECT_EQ(CostModifier::Inst().ModifyCost(reference.Get(), panel, "time", "build", "cost.Time", -1), 4)
        << "a cost must be calculated from the original one each time";
    EXPECT_EQ(CostModifier::Inst().ModifyCost(nullptr, panel, "amber", "build", "cost.Amber", 7), 7);
    EXPECT_EQ(CostModifier::Inst().ModifyCost(nullptr, panel, "time", "build", "nowhere", -1), -1);
    EXPECT_FALSE(panel.GetRawValue("nowhere"));
    EXPECT_EQ(panel.GetValueOrElse("cost.Time", 0), 4);
    reference->Dispose();
    EXPECT_EQ(panel.GetValueOrElse("cost.Time", 0), 7);
    EXPECT_EQ(CostModifier::Inst().GetModifierList("VIPIncentives").size(), 1);
}

TEST_F(CostModifierTest, WorksAlsoInTheNextSession) {
    const Ref<Context> definitions = Context::Root().Get("static");
    Context::ResetStaticDataContext();  // after the modifiers have been created
    Context::Root().SetItem("static", definitions.Get());
    Write(1, "time", 0.5f);
    CostModifier::Inst().AddActivityModifier({.category = "build", .currency = "time", .contextPath = "mods.m1"});
    EXPECT_EQ(Price("time"), 50) << Log.Lines();
}

// Begins and ends price changes at random. Each price must follow the best active one, and in the end all must be
// normal again.
TEST_F(CostModifierTest, UsesTheBestActiveDiscount) {
    Random random(1);
    std::map<int, std::pair<std::string, float>> active;
    for (int step = 0; step < 600; ++step) {
        const int id = random.Range(0, 12);
        const bool isLast = step >= 588;
        const int chosen = isLast ? step - 588 : id;
        if (const auto found = active.find(chosen); found != active.end()) {
            CostModifier::Inst().OnModifierEnd("build", "", "mods.m" + ToText(chosen), found->second.first);
            active.erase(found);
        } else if (!isLast) {
            const std::string currency = chosen % 2 ? "time" : "cost";
            const float multiplier = static_cast<float>(random.Range(1, 9)) / 8;
            Context::Root().ClearData("mods.m" + ToText(chosen));
            Write(chosen, currency, multiplier);
            CostModifier::Inst().AddActivityModifier(
                {.category = "build", .currency = currency, .contextPath = "mods.m" + ToText(chosen)});
            active[chosen] = {currency, multiplier};
        }
        float best = 1;
        for (const auto& [other, modifier] : active)
            if (modifier.first == "time") best = std::min(best, modifier.second);
        ASSERT_EQ(Price("time"), static_cast<int>(std::ceil(best * 100))) << step;
    }
    EXPECT_TRUE(active.empty());
    EXPECT_EQ(Price("time") + Price("cost"), 200);
    EXPECT_EQ(Log.Lines().find("ERROR"), std::string::npos) << Log.Lines();
}

}  // namespace qd
