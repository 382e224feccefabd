#include "LocalServer/World/Story.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include <gtest/gtest.h>
#include <set>

namespace qd {

// Letters and conversations can wait for something: an event, something that can happen to a player, or another letter.
// All of these must exist.
TEST(Story, LettersAndTalksWaitOnlyForPossibleEvents) {
    std::set<std::string> brought = {"", "hunt", "table", "war", "vote", "campaign", "feud", "siege"}, awaited;
    for (const char* name : {"Letters", "Talks"}) {
        std::string text;
        Json json;
        ASSERT_TRUE(ReadFile("LocalServer/Community/" + std::string(name) + ".json", text, nullptr));
        ASSERT_TRUE(ParseJson(text, json));
        const auto look = [&](const auto& self, const Json& part) -> void {
            if (part.is_object() && part.contains("reaches")) brought.insert(part["reaches"]);
            for (const char* key : {"when", "also", "unless"})
                if (part.is_object() && part.contains(key)) awaited.insert(part[key].get<std::string>());
            for (const Json& inner : part)
                if (inner.is_structured()) self(self, inner);
        };
        look(look, json);
    }
    EXPECT_GT(awaited.size(), 30u);
    for (const std::string& what : awaited)
        EXPECT_TRUE(brought.contains(what) || what.starts_with("told ") || server::story::IsKnownEvent(what)) << what;
}

}  // namespace qd
