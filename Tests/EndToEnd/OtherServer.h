#pragma once
#include <gtest/gtest.h>
#include <string_view>

namespace qd {

// Other servers send messages that the local server never sends. Each case is a short game: the client receives such a
// message, and the steps after it check what the player sees or can do.
//
//     INSTANTIATE_TEST_SUITE_P(Wars, OtherServer, testing::ValuesIn<ServerLineCase>({
//         {"PrizeWithATextAsItsId", "bridge 3; war 1800 200; tell s,101,tiers.1.prizes.0.id,PA; …; reads Claimed"},
//     }), ServerLineCase::NameOf);
//
// The folder `OtherServers/` has a file for each area of the game. Add a case only if no other one would find the
// fault.
struct ServerLineCase {
    std::string_view Name, Steps;  // `Steps` are written as for `./play`
    static std::string NameOf(const testing::TestParamInfo<ServerLineCase>& row) { return std::string(row.param.Name); }
    friend std::ostream& operator<<(std::ostream& out, const ServerLineCase& row) { return out << row.Steps; }
};

class OtherServer : public testing::TestWithParam<ServerLineCase> {};

}  // namespace qd
