#include "Lib/Engine/GameData/DisabledReasons.h"

namespace qd {

void DisabledReasons::Add(std::string_view condition, std::string_view reason) {
    const Expression& expression = ExpressionManager::Inst().Lookup(condition);
    mRows.push_back({&expression, std::string(reason)});
    AddBinds(mBinds, expression.Binds);
}

const std::string* DisabledReasons::FirstReason(const Context& context) const {
    const auto found = std::ranges::find_if(mRows, [&](const Row& row) { return row.Condition->Holds(context); });
    return found == mRows.end() ? nullptr : &found->Reason;
}

void DisabledReasons::AddBinds(std::string& binds, std::string_view more) {
    for (size_t from = more.find('['); from != more.npos; from = more.find('[', from + 1)) {
        const size_t to = more.find(']', from);
        if (to == more.npos) return;
        const std::string_view place = more.substr(from, to + 1 - from);
        const bool isPlace = place.size() > 2 && place.find('\'') == place.npos
            && place.find_first_not_of("0123456789.-", 1) != place.size() - 1;
        if (isPlace && binds.find(place) == binds.npos) binds += place;
    }
}

}  // namespace qd
