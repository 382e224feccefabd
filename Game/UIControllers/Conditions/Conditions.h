// The conditions that content names: most are rows of a table, some are functions. Registered once, when the game
// starts.
#pragma once
#include "Game/UIControllers/Conditions/ConditionReader.h"
#include <span>

namespace qd {

struct ConditionRow {
    std::string_view Name, Rule;
};  // see `ConditionRule`
struct ConditionFunction {
    std::string_view Name;
    bool (*Holds)(ConditionReader& reader);
    std::optional<std::string_view> Binds = {};  // the values to follow; none: those in its name
};
extern const std::span<const ConditionRow> CONDITION_TABLE;
extern const std::span<const ConditionFunction> CONDITION_FUNCTIONS;

void RegisterExpressions();  // does nothing when they are there already

}  // namespace qd
