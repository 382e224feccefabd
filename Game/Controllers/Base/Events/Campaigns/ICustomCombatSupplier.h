#pragma once
#include <string>

namespace qd {

// An object of the base that has its own battles. A fleet in such a battle has the object's id as "customCombatId".
class ICustomCombatSupplier {
public:
    virtual std::string ActiveBattleAddress() const = 0;  // empty: there is no battle
protected:
    ~ICustomCombatSupplier() = default;
};

}  // namespace qd
