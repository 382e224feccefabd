// Tests that enemies bring exactly what players are told.
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include <gtest/gtest.h>
#include <map>
#include <set>

namespace qd::server {

static Json Read(const char* file) {
    std::string bytes, problem;
    Json json;
    EXPECT_TRUE(ReadFile(file, bytes, &problem) && ParseJson(bytes, json, &problem)) << file << ": " << problem;
    return json;
}

TEST(Loot, MatchesTheListsThatPlayersSee) {
    const Json world = Read("LocalServer/World.json"), fleets = Read("Content/definitions/fleets.json"),
               tables = Read("Content/definitions/rewards.json").at("root").at("loot");
    std::map<std::string, std::string> told;
    for (const Json& fleet : fleets.at("root").at("objects"))
        if (fleet.contains("generalLoot")) told[fleet.at("type")] = fleet.at("generalLoot");
    for (const auto& [enemy, row] : world.at("enemies").items()) {
        ASSERT_TRUE(told.contains(enemy)) << enemy;
        for (const Json& entry : tables.at(told[enemy])) {
            const auto found = std::ranges::find_if(
                row.at("loot"), [&](const Json& given) { return given.at("type") == entry.at("type"); });
            ASSERT_NE(found, row.at("loot").end()) << enemy << " never has " << entry.at("type");
            EXPECT_EQ(found->at("max"), entry.at("most")) << enemy << ", " << entry.at("type");
            const auto choice = std::ranges::count_if(
                row.at("loot"), [&](const Json& given) { return given.at("group") == found->at("group"); });
            EXPECT_EQ(choice, entry.value("oneOf", 1)) << enemy << ", " << entry.at("type");
        }
    }
}

// Recycling an item gives the player a choice. Each possible result must be useful for something.
TEST(Loot, ResultsOfRecyclingAreUseful) {
    std::map<std::string, std::string> given;  // for each item, the item from which it comes
    std::set<std::string> wanted{"Coins", "Scrap"};
    const Json documents = Read("Content/definitions/gamestate.json");
    for (const std::string document : documents.at("gamestate")) {
        const Json definitions = Read(("Content/definitions/" + document).c_str());
        for (const Json& thing : definitions.at("root").value("objects", Json::array())) {
            const auto forEach = [&](const char* key, auto use) {
                if (thing.contains(key))
                    for (const Json& item : thing.at(key).at("item")) use(item.at("@id").get<std::string>());
            };
            forEach("cost", [&](const std::string& type) { wanted.insert(type); });
            forEach("refund", [&](const std::string& type) { given[type] = thing.at("type"); });
        }
    }
    for (const auto& [type, by] : given) EXPECT_TRUE(wanted.contains(type)) << by << " brings " << type;
}

}  // namespace qd::server
