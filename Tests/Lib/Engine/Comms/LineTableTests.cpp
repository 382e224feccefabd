#include "Lib/Engine/Comms/LineTable.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

enum class Mood { CALM, ANGRY };

struct LineListener {
    void Take(std::string_view name, int count, std::optional<float> rate) {
        Told = std::string(name) + "/" + ToText(count) + "/" + (rate ? ToText(*rate) : "none");
    }

    void Talk(LineSubject who, RestOfLine text) { Told = std::string(who.Id) + " says " + text.Text; }

    bool Refuse(Mood mood) {
        Told = ToText(mood);
        return false;
    }

    void SetHealth(float health) { Told = "health " + ToText(health); }

    void SetSlot(std::string_view name, int item) { Told = std::string(name) + "=" + ToText(item); }

    std::string Told = {};
};

const LineTable<LineListener> LINES{{LineTable<LineListener>::On<&LineListener::Take>("t")},
    {LineTable<LineListener>::On<&LineListener::Talk>("say")},
    {LineTable<LineListener>::On<&LineListener::Refuse>("m")},
    {LineTable<LineListener>::On<&LineListener::SetSlot>("slot", 3)}};
const PropertyTable<LineListener> PROPERTIES{{PropertyTable<LineListener>::On<&LineListener::SetHealth>("health")},
    {PropertyTable<LineListener>::On<&LineListener::SetSlot>("slot*")}};

// Returns "taken" if a method has handled the line, "left" if there was none, or an error text.
std::string Tell(std::string_view line, std::string& told) {
    LineListener listener;
    std::string result;
    try {
        result = LINES.Dispatch(listener, Split(line, ',')) ? "taken" : "left";
    } catch (const BadLine& error) {
        result = error.what();
    }
    told = listener.Told;
    return result;
}

}  // namespace

TEST(LineTable, PassesTokensOfALineToItsMethod) {
    const struct {
        std::string_view Line, Result, Told;
    } CASES[] = {
        {"t,Ore,25,0.5", "taken", "Ore/25/0.5"},
        {"t,Ore,25", "taken", "Ore/25/none"},
        {"t,Ore,25,fast,more", "taken", "Ore/25/none"},
        {"t,Ore,2x", "token 2 (int) can't be read", ""},
        {"t,Ore,99999999999", "token 2 (int) can't be read", ""},
        {"t,Ore", "token 2 (int) is missing", ""},
        {"say,12,well, then,,bye", "taken", "12 says well, then,,bye"},
        {"say", "token 1 (LineSubject) is missing", ""},
        {"m,ANGRY", "left", "ANGRY"},
        {"slot,a,2", "taken", "a=2"},
        {"slot,a", "left", ""},
        {"x,1", "left", ""},
        {"", "left", ""},
    };

    for (const auto& row : CASES) {
        std::string told;
        EXPECT_EQ(Tell(row.Line, told), row.Result) << row.Line;
        EXPECT_EQ(told, row.Told) << row.Line;
    }
}

TEST(LineTable, PassesPropertiesToTheMethodForTheirName) {
    LineListener listener;
    EXPECT_TRUE(PROPERTIES.Dispatch(listener, "health", 30));
    EXPECT_EQ(listener.Told, "health 30");
    EXPECT_TRUE(PROPERTIES.Dispatch(listener, "slot2", "7"));
    EXPECT_EQ(listener.Told, "slot2=7");
    EXPECT_FALSE(PROPERTIES.Dispatch(listener, "healthy", 1));
    EXPECT_THROW((void)PROPERTIES.Dispatch(listener, "health", "much"), BadLine);
}

}  // namespace qd
