#include "Game/UIControllers/CombatHUD/CardStrip.h"
#include <algorithm>

namespace qd {

CardStrip::CardStrip(std::span<const int> groups) {
    for (const int group : groups) AddShip(group);
}

void CardStrip::AddShip(int group) {
    const size_t ship = mCards.size();
    if (ship < GROUPS) AddToGroup(ship, group >= 0 && group < GROUPS ? group : static_cast<int>(ship));
}

std::vector<CardStrip::Run> CardStrip::Runs() const {
    std::vector<Run> runs;
    for (const Card& card : mCards) {
        if (runs.empty() || runs.back().Group != card.Group) runs.push_back({card.Group, {}});
        runs.back().Ships.push_back(card.Ship);
    }
    return runs;
}

std::vector<size_t> CardStrip::ShipsOf(int group) const {
    std::vector<size_t> ships;
    for (const Card& card : mCards)
        if (card.Group == group) ships.push_back(card.Ship);
    return ships;
}

int CardStrip::GroupOf(size_t ship) const {
    const auto card = std::ranges::find(mCards, ship, &Card::Ship);
    return card == mCards.end() ? -1 : card->Group;
}

std::vector<CardStrip::Card> CardStrip::Others(size_t ship) const {
    std::vector<Card> others = mCards;
    std::erase_if(others, [&](const Card& card) { return card.Ship == ship; });
    return others;
}

int CardStrip::FreeGroup(int wanted) const {
    const auto isFree = [&](int group) { return std::ranges::find(mCards, group, &Card::Group) == mCards.end(); };
    if (wanted >= 0 && wanted < GROUPS && isFree(wanted)) return wanted;
    int group = 0;
    // there are never more cards than groups, so one group is always free
    while (group < GROUPS - 1 && !isFree(group)) ++group;
    return group;
}

void CardStrip::Insert(size_t place, Card card) {
    place = std::min(place, mCards.size());
    while (place > 0 && place < mCards.size() && mCards[place - 1].Group == mCards[place].Group
        && mCards[place].Group != card.Group)
        ++place;
    mCards.insert(mCards.begin() + static_cast<std::ptrdiff_t>(place), card);
}

// ---- Dragging ----

std::optional<int> CardStrip::GroupAt(size_t ship, const DropTarget& target) const {
    const std::vector<Card> others = Others(ship);
    const auto onto = target.Onto ? std::ranges::find(others, *target.Onto, &Card::Ship) : others.end();
    if (onto != others.end()) return onto->Group;
    const bool isBetween = target.Place > 0 && target.Place < others.size()
        && others[target.Place - 1].Group == others[target.Place].Group;
    return isBetween ? std::optional(others[target.Place].Group) : std::nullopt;
}

void CardStrip::Put(size_t ship, const DropTarget& target) {
    const int old = GroupOf(ship);
    if (old < 0) return;
    const std::optional<int> joined = GroupAt(ship, target);
    mCards = Others(ship);
    const auto onto = target.Onto ? std::ranges::find(mCards, *target.Onto, &Card::Ship) : mCards.end();
    if (onto == mCards.end()) return Insert(target.Place, {ship, joined ? *joined : FreeGroup(old)});
    const size_t place = static_cast<size_t>(onto - mCards.begin());
    Insert(target.Place > place ? place + 1 : place, {ship, *joined});
}

// ---- Changing groups by their numbers ----

void CardStrip::AddToGroup(size_t ship, int group) {
    if (group < 0 || group >= GROUPS) return;
    size_t place = static_cast<size_t>(std::ranges::find(mCards, ship, &Card::Ship) - mCards.begin());
    mCards = Others(ship);
    for (size_t i = 0; i < mCards.size(); ++i)
        if (mCards[i].Group == group) place = i + 1;
    Insert(place, {ship, group});
}

void CardStrip::MakeGroup(std::span<const size_t> ships, int group) {
    if (group < 0 || group >= GROUPS || ships.empty()) return;
    const std::vector<size_t> old = ShipsOf(group);
    for (const size_t ship : old) {
        if (std::ranges::find(ships, ship) != ships.end()) continue;
        mCards = Others(ship);
        mCards.push_back({ship, -1});  // -1 means no group; the end of this function sets it
    }
    for (const size_t ship : ships)
        if (GroupOf(ship) != group) AddToGroup(ship, group);
    for (Card& card : mCards)
        if (card.Group < 0) card.Group = FreeGroup(-1);
}

int CardStrip::NextGroup(int group, int step) const {
    const std::vector<Run> runs = Runs();
    if (runs.empty()) return group;
    const auto now = std::ranges::find(runs, group, &Run::Group);
    const int count = static_cast<int>(runs.size());
    int at = static_cast<int>(now - runs.begin());
    // If no card is in `group`, the next group to the right is the first one, and the next to the left is the last one.
    if (now == runs.end()) at = step > 0 ? -1 : 0;
    return runs[static_cast<size_t>((at + step + count) % count)].Group;
}

}  // namespace qd
