#include "Lib/Engine/GameData/ContextUtils.h"
#include "Tests/Game/Data/RandomStore.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

static std::string Dump(const Context& context) {
    std::string text;
    try {
        return ContextUtils::GetDebugString(context, text);
    } catch (const ContextPathException&) {
        return "without end";  // an empty key leads back to the same object
    }
}

TEST(Schemas, FindEachKeyAtItsFirstSlot) {
    for (const Schema& schema : Schema::All())
        for (int slot = 0; slot < schema.Count(); ++slot)
            EXPECT_LE(schema.SlotOf(schema.KeyAt(slot)), slot) << schema.Name();
    EXPECT_EQ(Schema::Get("HullObjectContext").Count(), 58 + 84 + 1 + 264 + 54);
    EXPECT_EQ(
        Schema::Get("TechObjectContext").KindOf(Schema::Get("TechObjectContext").SlotOf("level")), Schema::Kind::TEXT);
}

// For each class, each key must accept its own type of value and ignore others. All four ways to read the value must
// give the same result.
TEST(ObjectContext, AcceptsOnlyValuesThatItsSchemaDeclares) {
    using Kind = Schema::Kind;
    const ContextValue values[] = {"7", 7, int64_t{7}, 7.0f};
    for (const Schema& schema : Schema::All()) {
        for (int slot = 0; slot < schema.Count(); ++slot) {
            const std::string key(schema.KeyAt(slot));
            const Kind kind = schema.KindOf(slot);
            if (!schema.IsFirst(slot) || schema.Name() == "CostMulContext") continue;
            for (int written = 0; written < 4; ++written) {
                SCOPED_TRACE(fmt::format("{}.{}, value {}", schema.Name(), key, written));
                const auto object = New<ObjectContext>(schema);
                object->SetItem(key, values[written]);
                const bool isKept = !Schema::IsIgnored(key)
                    && (kind == Kind::NODE || static_cast<int>(kind) == written);
                const bool isNumber = kind != Kind::TEXT && kind != Kind::NODE;
                int expected = isNumber ? 0 : -1;
                if (isKept) expected = 7;
                EXPECT_EQ(object->GetValueOrElse(key, -1), expected);
                EXPECT_EQ(object->GetValueOrElse(key, -1.0f), static_cast<float>(expected));
                EXPECT_EQ(object->GetValueOrElse(key, "-1"), std::to_string(expected));
                if (kind == Kind::NODE) continue;
                EXPECT_EQ(object->GetValueOrElse(key, int64_t{-1}), expected);
            }
        }
    }
}

TEST(ObjectContext, NodeKeysAcceptReferencesAndCosts) {
    const CapturedLog log;
    Context::ResetStaticDataContext();
    const auto hull = New<ObjectContext>("HullObjectContext");
    Context::Root().SetItem("objects.HUL_A", hull);
    hull->SetItem("name", "Lance");
    hull->SetItem("finalItemType", ">!/objects.HUL_A");
    hull->SetItem("notDeclared", 1);
    EXPECT_EQ(Context::Root().GetValueOrElse("objects.HUL_A.finalItemType.finalItemType.name", ""), "Lance");
    hull->SetItem("finalItemType", ">/objects.HUL_B");
    EXPECT_EQ(hull->GetRawValue("finalItemType").Text(), ">/objects.HUL_B");
    const Ref<CostMulContext> cost = hull->Get<CostMulContext>("cost", "/modifiers.upgrade.NONE");
    cost->SetItem("Ore", 101);
    cost->SetItem("Coins", 10);
    cost->SetItem("Time", 101);

    struct {
        std::string_view Multiplier;
        int Ore;
    } ROWS[] = {{"", 101}, {"0.5", 51}, {"1.5", 151}, {"1", 101}, {"much", 101}};

    for (const auto& row : ROWS) {
        if (!row.Multiplier.empty())
            Context::Root().SetItem("modifiers.upgrade.NONE.resources.multiplier", row.Multiplier);
        EXPECT_EQ(hull->GetValueOrElse("cost.Ore", 0), row.Ore) << row.Multiplier;
        EXPECT_EQ(hull->GetValueOrElse("cost.Time", ""), "101");
    }
    Context::Root().SetItem("modifiers.upgrade.NONE.coins.multiplier", 2.0f);
    EXPECT_EQ(hull->Process("[cost.Coins] [cost.Zyn]"), "20 0");
    EXPECT_FALSE(hull->Exists("notDeclared"));
    EXPECT_EQ(log.Lines().find("ERROR"), std::string::npos) << log.Lines();
}

TEST(DefinitionPack, ReadsBackTheDefinitionsThatItWrote) {
    const CapturedLog log;
    const auto store = New<GameState>();
    for (uint64_t seed = 1; seed <= 10; ++seed) {
        MakeRandomStore(*store, seed, 300, static_cast<int>(seed * 4));
        const std::string before = Dump(Context::Root()), pack = WritePack(*store);
        const Ref<Context> held = Context::Root().Exists("objects.object5");
        const std::string heldBefore = Dump(*held);

        const auto other = New<GameState>();
        ASSERT_TRUE(other->ReadPack(pack, Schema::HashOfAll())) << log.Lines();
        EXPECT_EQ(Dump(Context::Root()), before);
        EXPECT_EQ(WritePack(*other), pack);
        EXPECT_EQ(other->Lists().HullList, store->Lists().HullList);
        EXPECT_EQ(other->Lists().AttackableFleetLevels.at(0)->targetMaxOffset, 5);
        EXPECT_EQ(Dump(*held), heldBefore) << "what a dialog still holds must keep its values";
    }
}

TEST(DefinitionPack, ARefusedPackLeavesTheDefinitionsUnchanged) {
    const CapturedLog log;
    const auto store = New<GameState>();
    MakeRandomStore(*store, 1, 20, 20);
    const std::string pack = WritePack(*store), before = Dump(Context::Root());
    EXPECT_FALSE(store->ReadPack(pack, "0123456789abcdef"));
    EXPECT_NE(log.Lines().find("0123456789abcdef"), std::string::npos);
    EXPECT_NE(log.Lines().find(Schema::HashOfAll()), std::string::npos);
    for (size_t length = 0; length < pack.size(); length += 1 + pack.size() / 200)
        EXPECT_FALSE(store->ReadPack(pack.substr(0, length), Schema::HashOfAll()));
    EXPECT_EQ(Dump(Context::Root()), before);
    EXPECT_EQ(store->Lists().HullList.size(), 20);
}

TEST(DefinitionPack, ReadingAValueAllocatesNoMemory) {
    const auto store = New<GameState>();
    MakeRandomStore(*store, 1, 0, 0);
    Context& root = Context::Root();
    const Ref<ObjectContext> hull = root.Get<ObjectContext>("objects.hull", "HullObjectContext");
    hull->SetItem("name", "A name that is longer than what fits into a string without memory of its own");
    hull->SetItem("health", 7);
    hull->SetItem("cost", New<CostMulContext>("/modifiers.upgrade.NONE"));
    const auto read = [&] {
        return root.Item("objects.hull.name").Text().size() + hull->GetValueOrElse("health", 0)
            + hull->GetValueOrElse("cost.Ore", 0);
    };
    read();
    const size_t before = CountAllocations();
    EXPECT_EQ(read(), 83);
    EXPECT_EQ(CountAllocations(), before);
}

// The fuzzer's bytes change a valid pack: each change has a position and new bytes.
FUZZ(DefinitionPack) {
    const CapturedLog log;
    static const std::string PACK = [] {
        const auto store = New<GameState>();
        MakeRandomStore(*store, 1, 8, 6);
        return WritePack(*store);
    }();
    std::string pack = PACK;
    for (; bytes.size() >= 6; bytes = bytes.subspan(6)) {
        const size_t place = (bytes[0] | bytes[1] << 8) % (pack.size() - 3);
        std::memcpy(pack.data() + place, &bytes[2], 4);
    }
    const auto store = New<GameState>();
    store->Reset();
    Context::Root().SetItem("before", 1);
    if (!store->ReadPack(pack, Schema::HashOfAll())) {
        EXPECT_EQ(Context::Root().GetValueOrElse("before", 0), 1);
        return;
    }
    const std::string first = WritePack(*store), dump = Dump(Context::Root());
    if (first.starts_with("failed")) return;
    EXPECT_TRUE(store->ReadPack(first, Schema::HashOfAll())) << log.Lines();
    EXPECT_EQ(Dump(Context::Root()), dump);
}

}  // namespace qd
