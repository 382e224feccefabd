#pragma once
#include <map>
#include <string>

namespace qd {

// What the player agrees to: the thing that was shown, and the most that it may cost, in every currency. It is sent
// with the order, or is compared right before the order is sent:
//
//     if (asked.Covers(QuoteOf(offer))) Order(); else PriceQuote::ShowNothingBought(name);
struct PriceQuote {
    std::string Thing;
    std::map<std::string, int64_t, std::less<>> Costs = {};  // by resources
    bool Covers(const PriceQuote& now) const;                // the same thing, and no price is higher
    PriceQuote Times(int count) const;
    bool operator==(const PriceQuote&) const = default;

    // Shows a popup: the offer has changed or is gone, so nothing was bought. `name` is its title, and may have
    // placeholders, as "[/objects.GunB.name]".
    static void ShowNothingBought(std::string_view name);
};

// The price that a dialog shows. If it changes right before the player taps, the tap was meant for the price before:
// `Meant` returns that one.
class ShownQuote {
public:
    void Choose(PriceQuote quote);  // the player has opened or selected it
    void Show(PriceQuote quote);    // its price or content may have changed
    const PriceQuote& Meant() const;
private:
    static constexpr double REACTION_TIME = 0.6;  // seconds in which nobody can react to a change
    PriceQuote mNow, mBefore;
    double mChangedAt = -REACTION_TIME;
};

}  // namespace qd
