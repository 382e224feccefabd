#pragma once
#include "Lib/Engine/GameData/ExpressionManager.h"

namespace qd {

// A list of conditions, each with a text. The context menu uses such lists to say why a button is disabled:
// `FirstReason` returns the text of the first condition that is met.
class DisabledReasons {
public:
    void Add(std::string_view condition, std::string_view reason);
    bool IsEmpty() const { return mRows.empty(); }
    // Null if no condition is met. The text may be empty.
    const std::string* FirstReason(const Context& context) const;
    const std::string& Binds() const { return mBinds; }  // lists the values that the conditions read

    // Appends the placeholders in `more`, such as "[cur]", to `binds`, unless they are already there. Brackets that
    // contain a fixed text or number are left out.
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
