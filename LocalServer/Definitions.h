#pragma once
#include <map>
#include <string>
#include <vector>

namespace qd::server {

// What the server needs to know of a kind of module. Times are in seconds.
struct ModuleType {
    std::string Tag, UpgradesTo;
    int Level = 0;
    std::vector<std::pair<std::string, int>> Cost;      // of each resource
    double Seconds = 0;
    std::vector<int> Most;                              // how many a base may have, by the level of its bridge from 1 on
};

// The game's definitions, from the same texts that the content is built from.
class Definitions {
public:
    static constexpr int FREE_SECONDS = 300;            // what takes no longer is done at once for nothing

    [[nodiscard]] bool Load(const std::string& folder, std::string& problem);
    const ModuleType* Find(std::string_view type) const;
    const std::map<std::string, ModuleType, std::less<>>& Modules() const { return mModules; }
    int CoinsFor(double seconds) const;                 // to have done at once what would take so long
private:
    std::map<std::string, ModuleType, std::less<>> mModules;
    double mInitialDivisor = 1, mPowerTerm = 1, mFinalDivisor = 1;
};

}  // namespace qd::server
