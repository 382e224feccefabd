#pragma once
#include <algorithm>
#include <vector>

namespace qd {

// How the cards of the player's ships lie in a battle: each in one group, those of a group side by side. Knows no widgets.
class CardStrip {
public:
    static constexpr int GROUPS = 6;                    // and as many cards
    struct Run {
        int Group;
        std::vector<size_t> Ships;                      // by their places in the list, from left to right
    };
    // Takes the groups that the server has kept. A ship without a valid one gets that of its place.
    explicit CardStrip(const std::vector<int>& groups) {
        for (size_t ship = 0; ship < groups.size() && ship < GROUPS; ++ship) {
            const int group = groups[ship] >= 0 && groups[ship] < GROUPS ? groups[ship] : static_cast<int>(ship);
            auto run = std::ranges::find(mRuns, group, &Run::Group);
            if (run == mRuns.end()) run = mRuns.insert(run, {group, {}});
            run->Ships.push_back(ship);
        }
    }
    const std::vector<Run>& Runs() const { return mRuns; }
private:
    std::vector<Run> mRuns;
};

}  // namespace qd
