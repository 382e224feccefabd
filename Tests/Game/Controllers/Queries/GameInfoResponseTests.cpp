#include "Game/Controllers/Queries/GameInfoResponse.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include <gtest/gtest.h>

namespace qd {

struct NamedPlayer : IPlayerGameInfo {
    void Load(std::string_view id, Ref<ValueMap> data) override {
        Id = id;
        Fields = data;
        ++Loads;
    }

    const ValueMap* Data() const override { return Fields.Get(); }

    void WriteToContext(Context& context) const override { context.SetPlainText("id", Id); }

    std::string Id;
    Ref<ValueMap> Fields;
    int Loads = 0;
};

TEST(GameInfoResponseTest, CollectsParts) {
    const auto held = New<GameInfoResponse<NamedPlayer>>();
    IGameInfoResponse& response = *held;
    const auto load = [&](std::string_view isLast, std::string_view invalid, std::string_view players) {
        response.Load(std::array<std::string_view, 4>{"1", isLast, invalid, players});
    };
    load("True", "a", R"({"7": {"name": "Ann"}, "8": 5})");
    load("1", "", "[]");
    EXPECT_FALSE(response.LastPart);
    load("true", "b,c", R"({"7": {"name": "Anna"}})");
    EXPECT_TRUE(response.LastPart);
    EXPECT_EQ(response.InvalidIds, "a,b,c,");
    EXPECT_EQ(response.PlayerIds(), (std::vector<std::string>{"7", "8"}));
    EXPECT_EQ(dynamic_cast<NamedPlayer&>(*response.GetPlayerInfo("7")).Loads, 2);
    EXPECT_EQ(response.GetFieldForPlayer("7", "name", "?"), Value("Anna"));
    for (const char* unknown : {"8", "9"}) EXPECT_EQ(response.GetFieldForPlayer(unknown, "name", "?"), Value("?"));
    EXPECT_EQ(response.GetPlayerData("8"), nullptr);
    EXPECT_THROW(response.Load(std::array<std::string_view, 2>{"1", "true"}), Error);

    const auto map = New<ContextMap>();
    EXPECT_FALSE(response.WriteToContext("9", *map));
    response.WriteAllToContext(*map);
    EXPECT_EQ(map->GetValueOrElse("8.id", ""), "8");
    const auto list = New<ContextList>();
    response.WriteAllToContextList(*list);
    EXPECT_EQ(list->ListCount(), 2);
    EXPECT_EQ(list->GetValueOrElse("0.id", ""), "7");
}

}  // namespace qd
