/*
 * Checks how BattleAddress::From takes a text apart, including texts with missing parts.
 */
#include "Game/Session/BattleAddress.h"
#include <gtest/gtest.h>

namespace qd {

TEST(BattleAddress, ReadsHostAddressIdAndPass) {
    const struct {
        const char *Text, *Host, *Address, *Id, *Pass;
    } rows[] = {
        {"42", "", "", "42", ""},
        {"501|token", "", "", "501", "token"},
        {"H/1.2.3.4:80#42|77", "H", "1.2.3.4", "42", "77"},
        {"H:80/9#42", "H", "", "42", ""},
        {"#42", "", "", "42", ""},
        {"H#", "H", "", "", ""},
        {"", "", "", "", ""},
    };

    for (const auto& row : rows) {
        const BattleAddress address = BattleAddress::From(row.Text);
        EXPECT_EQ(address.Host + " " + address.Address + " " + address.Id + " " + address.Pass,
            std::string(row.Host) + " " + row.Address + " " + row.Id + " " + row.Pass)
            << row.Text;
    }
}

}  // namespace qd
