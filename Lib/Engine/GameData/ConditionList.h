#pragma once
#include "Lib/Engine/GameData/ExpressionManager.h"

namespace qd {

// A list of conditions, each with a text that explains it. `FirstReason` returns the text of the first condition that
// is met.
//     list.Add("[health]<=['0']", "[/s.is_destroyed]");
//     if (const std::string* reason = list.FirstReason(module)) ...
class ConditionList {
public:
    void Add(std::string_view condition, std::string_view reason);
    bool IsEmpty() const { return mRows.empty(); }
    // Null if no condition is met. The text may be empty.
    const std::string* FirstReason(const Context& context) const;
    const std::string& Binds() const { return mBinds; }  // lists the values that the conditions read

    // Appends the placeholders in `more` to `binds`, unless they are already there. For example, `more` is
    // "[cur][/hud.state]". Quoted texts and numbers are ignored.
    static void AddBinds(std::string& binds, std::string_view more);
private:
    struct Row {
        const Expression* Condition;
        std::string Reason;
    };
    std::vector<Row> mRows;
    std::string mBinds;
};

}  // namespace qd
