#pragma once
#include <cstddef>
#include <optional>
#include <span>
#include <vector>

namespace qd {

class CombatShipController;

bool HasCard(const CombatShipController& ship);  // the player's own ships, but none that ships launch in the battle

// How the cards of the player's ships lie in a battle: each in one group, those of a group side by side. Knows no
// widgets.
class CardStrip {
public:
    static constexpr int GROUPS = 6;  // one for each card, if need be
    struct Card {
        size_t Ship;  // the number of its card
        int Group;
    };
    struct Run {
        int Group;
        std::vector<size_t> Ships;  // from left to right
    };
    // Takes the groups that the server has kept. A ship without a valid one gets that of its place.
    explicit CardStrip(std::span<const int> groups = {});
    void AddShip(int group);                                   // which may come later
    const std::vector<Card>& Cards() const { return mCards; }  // from left to right
    std::vector<Run> Runs() const;
    std::vector<size_t> ShipsOf(int group) const;
    int GroupOf(size_t ship) const;

    // Where a card that is dragged would be put: before that place among the others, or onto one of them.
    struct Aim {
        size_t Place = 0;
        std::optional<size_t> Onto = {};  // a ship
    };
    // The group that the ship would join there; none: it would be alone.
    std::optional<int> GroupAt(size_t ship, const Aim& aim) const;
    void Put(size_t ship, const Aim& aim);

    void MakeGroup(std::span<const size_t> ships, int group);  // of these ships alone; others leave it
    void AddToGroup(size_t ship, int group);
    int NextGroup(int group, int step) const;  // the one at its right (1) or left (-1), around the ends
private:
    std::vector<Card> Others(size_t ship) const;
    int FreeGroup(int wanted) const;       // that one, or the first without cards
    void Insert(size_t place, Card card);  // or behind the group that this place would divide
    std::vector<Card> mCards;
};

}  // namespace qd
