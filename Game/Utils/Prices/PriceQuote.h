#pragma once
#include <map>
#include <string>

namespace qd {

// The offer to which the player agrees: the thing that was shown, and the most that it may cost in each currency. It is
// sent with the order, or is compared with the present offer right before the order is sent:
//
//     if (asked.Covers(QuoteOf(offer))) Order(); else PriceQuote::ShowNothingBought(name);
struct PriceQuote {
    std::string Item;
    std::map<std::string, int64_t, std::less<>> Costs = {};  // the highest price in each currency
    bool Covers(const PriceQuote& now) const;  // whether `now` is for the same thing, and no price in it is higher
    PriceQuote Times(int count) const;
    bool operator==(const PriceQuote&) const = default;

    // Shows a popup which says that the offer has changed or is gone, and that nothing was bought. `name` is the
    // popup's title, and may have placeholders, as in "[/objects.GunB.name]".
    static void ShowNothingBought(std::string_view name);
};

// The price that a dialog shows. If the price changes right before the player taps, they meant the earlier price.
// `Meant` returns that one.
class ShownQuote {
public:
    void OnSelected(PriceQuote quote);  // call it when the player has opened or selected the offer
    void OnUpdated(PriceQuote quote);   // call it when the offer's price or content may have changed
    const PriceQuote& Meant() const;
private:
    static constexpr double REACTION_TIME = 0.6;  // in seconds; a player can't react to a change in less time
    PriceQuote mNow, mBefore;
    double mChangedAt = -REACTION_TIME;
};

}  // namespace qd
