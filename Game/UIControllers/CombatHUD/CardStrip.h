#pragma once
#include <cstddef>
#include <optional>
#include <span>
#include <vector>

namespace qd {

class CombatShipController;

// true for the player's own ships, except those that other ships have made in the battle
bool HasCard(const CombatShipController& ship);

// The order of the ship cards in a battle. Each card belongs to one group, and the cards of a group are side by side.
class CardStrip {
public:
    static constexpr int GROUPS = 6;  // as many as there are cards, so that each can have its own
    struct Card {
        size_t Ship;  // the number of the ship and of its card
        int Group;
    };
    struct Run {
        int Group;
        std::vector<size_t> Ships;  // from left to right
    };
    // `groups` are the groups that the server has stored, one for each ship. A ship without a valid group gets the
    // group with the ship's own number.
    explicit CardStrip(std::span<const int> groups = {});
    void AddShip(int group);                                   // called for ships that join later
    const std::vector<Card>& Cards() const { return mCards; }  // from left to right
    std::vector<Run> Runs() const;
    std::vector<size_t> ShipsOf(int group) const;
    int GroupOf(size_t ship) const;

    // Where a dragged card would be put: before a position among the other cards, or onto one of them.
    struct DropTarget {
        size_t Place = 0;
        std::optional<size_t> Onto = {};  // the ship whose card is below the dragged card
    };
    // The group that the ship would join if its card were dropped at `target`, or none if the ship would get a group of
    // its own.
    std::optional<int> GroupAt(size_t ship, const DropTarget& target) const;
    void Put(size_t ship, const DropTarget& target);

    // Makes a group of exactly these ships. Ships that were in the group before get other groups.
    void MakeGroup(std::span<const size_t> ships, int group);
    void AddToGroup(size_t ship, int group);
    // The next group to the right (1) or to the left (-1). After the last group comes the first.
    int NextGroup(int group, int step) const;
private:
    std::vector<Card> Others(size_t ship) const;
    int FreeGroup(int wanted) const;  // `wanted` if no card is in that group, otherwise the first group without cards
    // if `place` is inside a group, the card goes behind the group
    void Insert(size_t place, Card card);
    std::vector<Card> mCards;
};

}  // namespace qd
