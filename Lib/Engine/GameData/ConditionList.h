#pragma once
#include "Lib/Engine/GameData/ExpressionManager.h"

namespace qd {

// Conditions, each with a text that explains it. `FirstReason` gives the text of the first condition that holds.
//     list.Add("[health]<=['0']", "[/s.is_destroyed]");
//     if (const std::string* reason = list.FirstReason(module)) ...
class ConditionList {
public:
    void Add(std::string_view condition, std::string_view reason);
    bool IsEmpty() const { return mRows.empty(); }
    // null when no condition holds; the text may be empty
    const std::string* FirstReason(const Context& context) const;
    const std::string& Binds() const { return mBinds; }  // the values on which the conditions depend

    // Adds to `binds` each placeholder of `more` that isn't in it yet. `more` is a text like "[cur][/hud.state]";
    // quoted texts and numbers in it are ignored.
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
