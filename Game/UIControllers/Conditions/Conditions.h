// The conditions that content uses by their names. Most are rules in a table, some are functions. They are registered
// once, when the game starts.
#pragma once
#include "Game/UIControllers/Conditions/ConditionReader.h"
#include <span>

namespace qd {

struct ConditionRow {
    std::string_view Name, Rule;
};  // `ConditionRule` explains the rules
struct ConditionFunction {
    std::string_view Name;
    bool (*Holds)(ConditionReader& reader);
    // the values that the condition depends on; if none are given, those in its name
    std::optional<std::string_view> Binds = {};
};
extern const std::span<const ConditionRow> CONDITION_TABLE;
extern const std::span<const ConditionFunction> CONDITION_FUNCTIONS;

void RegisterExpressions();  // does nothing after the first call

}  // namespace qd
