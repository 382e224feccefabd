#pragma once
#include <string>
#include <string_view>

namespace qd {

// The address of a battle, as servers write it: "HOST/ADDRESS:ANYTHING#ID|PASS". All parts but the id may be missing.
struct BattleAddress {
    static BattleAddress From(std::string_view text);
    std::string Host, Address, Id, Pass;  // empty if not given
};

}  // namespace qd
