#pragma once
#include <map>
#include <string>

namespace qd {

// What the player agrees to: the thing on the picture, and the most that it may cost, in every currency. It goes with
// the order, or is compared right before the order goes out:
//
//     if (asked.Covers(DealOf(offer))) Order(); else Deal::TellIsOff(name);
struct Deal {
    std::string Thing;
    std::map<std::string, int64_t, std::less<>> Costs = {};  // by resources
    bool Covers(const Deal& now) const;                      // the same thing, and in no currency dearer
    Deal Times(int count) const;
    bool operator==(const Deal&) const = default;

    // Tells the player that nothing was bought, and nothing paid. `name` may have placeholders, as
    // "[/objects.GunB.name]".
    static void TellIsOff(std::string_view name);
};

// The deal that a dialog shows. It may change under the player's finger: a tap right after that was meant for what
// stood there before.
class ShownDeal {
public:
    void Choose(Deal deal);  // the player has opened or selected it
    void Show(Deal deal);    // its price or content may have changed
    const Deal& Meant() const;
private:
    static constexpr double GLANCE = 0.6;  // seconds after a change in which a tap was meant for the deal before
    Deal mNow, mBefore;
    double mChangedAt = -GLANCE;
};

}  // namespace qd
