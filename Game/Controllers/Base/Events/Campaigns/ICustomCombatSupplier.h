#pragma once
#include <string>

namespace qd {

// An object of the base that has battles of its own. A fleet in one of them names the object as its "customCombatId".
class ICustomCombatSupplier {
public:
    virtual std::string ActiveBattleAddress() const = 0;  // empty: there is no battle
protected:
    ~ICustomCombatSupplier() = default;
};

}  // namespace qd
