#pragma once
#include <cstddef>
#include <optional>
#include <span>
#include <vector>

namespace qd {

class CombatShipController;

// true for the player's own ships, except those that other ships have made in the battle
bool HasCard(const CombatShipController& ship);

// The order of the cards of the player's ships in a battle. Each card belongs to one group, and the cards of a group
// are side by side. This class knows no widgets.
class CardStrip {
public:
    static constexpr int GROUPS = 6;  // as many as there are cards, so that each can have its own
    struct Card {
        size_t Ship;  // the number of its card
        int Group;
    };
    struct Run {
        int Group;
        std::vector<size_t> Ships;  // from left to right
    };
    // `groups` are those that the server has kept. A ship without a valid one gets the group of its position.
    explicit CardStrip(std::span<const int> groups = {});
    void AddShip(int group);                                   // for ships that come later
    const std::vector<Card>& Cards() const { return mCards; }  // from left to right
    std::vector<Run> Runs() const;
    std::vector<size_t> ShipsOf(int group) const;
    int GroupOf(size_t ship) const;

    // Where a dragged card would be put: before a position among the other cards, or onto one of them.
    struct Aim {
        size_t Place = 0;
        std::optional<size_t> Onto = {};  // the ship whose card is below the dragged one
    };
    // The group that the ship would join there, or none if it would be alone.
    std::optional<int> GroupAt(size_t ship, const Aim& aim) const;
    void Put(size_t ship, const Aim& aim);

    void MakeGroup(std::span<const size_t> ships, int group);  // the group then has only these ships; others leave it
    void AddToGroup(size_t ship, int group);
    // the next group to the right (1) or left (-1); after the last one the first follows
    int NextGroup(int group, int step) const;
private:
    std::vector<Card> Others(size_t ship) const;
    int FreeGroup(int wanted) const;       // the wanted group, or the first one without cards
    void Insert(size_t place, Card card);  // or after the group that this position would divide
    std::vector<Card> mCards;
};

}  // namespace qd
