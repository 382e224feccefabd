#include "LocalServer/Fights/BattleGallery.h"
#include "Platform/Base/Text.h"
#include "QDProto/Codec.h"
#include <gtest/gtest.h>
#include <set>

namespace qd {

// returns a name such as "ShipState.x"
static std::string NameOf(const wire::MessageType& type, const wire::Field& field) {
    return fmt::format("{}.{}", type.Name.substr(type.Name.rfind(':') + 1), field.Name);
}

// Adds all fields that the message contains to `seen`.
static void Collect(const wire::MessageType& type, const void* message, std::set<std::string>& seen) {
    for (size_t bit = 0; bit < type.Fields.size(); ++bit) {
        const wire::Field& field = type.Fields[bit];
        if (!(static_cast<const wire::Presence*>(message)->Bits & 1ull << bit)) continue;
        seen.insert(NameOf(type, field));
        if (!field.Message) continue;
        const char* value = static_cast<const char*>(message) + field.Offset;
        size_t count = 1;
        if (field.List) value = static_cast<const char*>(field.List->Items(value, count));
        for (size_t i = 0; i < count; ++i)
            Collect(*field.Message, value + i * (field.List ? field.List->ItemSize : 0), seen);
    }
}

static void CollectAll(const wire::MessageType& type, std::set<std::string>& all) {
    for (const wire::Field& field : type.Fields)
        if (all.insert(NameOf(type, field)).second && field.Message) CollectAll(*field.Message, all);
}

// The gallery of battles must show every field of a battle's messages. If a field is added, it must be added there,
// too.
TEST(BattleGallery, ShowsEveryFieldOfBattleMessages) {
    // These fields end the battle, belong to the connection, or are for developers.
    static constexpr std::string_view ELSEWHERE[] = {
        "BattleState.battleLog",
        "BattleState.battleEnd",
        "BattleState.battleLeave",
        "BattleState.pingResponse",
        "BattleState.battleConnection",
        "BattleState.version",
        "BattleState.udp",
        "BattleState.countdownTime",
        "BattleState.escapeRadius",
        "BattleState.isFvB",
        "BattleState.isBaseEncounter",
        "CombatEntityState.dbg",
        "CombatEntityState.dotDbg",
        "CombatEntityState.damageDebug",
        "PingPong.",
        "BattleConnection.",
        "UDPhandshake.",
        "DotDebug.",
        "DamageDebug.",
    };
    server::BattleGallery gallery;
    std::string problem;
    ASSERT_TRUE(gallery.Load("LocalServer/BattleGallery.json", problem)) << problem;
    std::set<std::string> seen, all;
    for (int index = 0; index < gallery.Count(); ++index) {
        comms::BattleState state;
        gallery.Write(index, server::BattleGallery::PLAYER, state);
        EXPECT_EQ(state.isfullstate, index == 0);
        Collect(wire::TypeOf<comms::BattleState>(), &state, seen);
    }
    CollectAll(wire::TypeOf<comms::BattleState>(), all);
    std::string missing;
    for (const std::string& field : all)
        if (!seen.contains(field)
            && std::ranges::none_of(ELSEWHERE, [&](std::string_view part) { return field.starts_with(part); }))
            missing += field + " ";
    EXPECT_EQ(missing, "");
}

}  // namespace qd
