// The conditions that content can use by name. Most are rules in a table, some are functions. All are registered when
// the game starts.
#pragma once
#include "Game/UIControllers/Conditions/ConditionValues.h"
#include <span>

namespace qd {

struct ConditionRow {
    std::string_view Name, Rule;
};  // `ConditionRule` explains how rules are written
struct ConditionFunction {
    std::string_view Name;
    bool (*Holds)(ConditionValues& values);
    // Placeholders for the values on which the result depends. If this isn't set, the condition's name contains the
    // placeholders.
    std::optional<std::string_view> Binds = {};
};
extern const std::span<const ConditionRow> CONDITION_TABLE;
extern const std::span<const ConditionFunction> CONDITION_FUNCTIONS;

void RegisterExpressions();  // does nothing after the first call

}  // namespace qd
