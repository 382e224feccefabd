#pragma once
#include <string_view>

namespace qd {

// The part of the game that the player sees.
enum class ViewType {
    None,
    Base,
    Planet,
    Sector,
    Combat,
    CombatTutorial,
    BaseCombat,
    CombatReplay,
    CombatReplayPending,
    Loading
};

// What lies over a view: corners, fleet tabs and chat, or what a battle has in their place.
enum class DisplayMode { AS_BEFORE, HOME, BATTLE };

// What the rest of the game has to know about a type of view.
struct ViewKind {
    ViewType Type;
    DisplayMode Display = DisplayMode::AS_BEFORE;
    std::string_view Music = {};  // empty for battles, whose music depends on the place
    // the change of view is over once this view is made; a battle counts as a change until it ends
    bool EndsChange = false;
};
inline constexpr ViewKind VIEW_KINDS[] = {
    {ViewType::None},
    {ViewType::Base, DisplayMode::HOME, "base", true},
    {ViewType::Planet, DisplayMode::HOME, "planet", true},
    {ViewType::Sector, DisplayMode::HOME, "sector", true},
    {ViewType::Combat, DisplayMode::BATTLE},
    {ViewType::CombatTutorial, DisplayMode::BATTLE},
    {ViewType::BaseCombat, DisplayMode::BATTLE},
    {ViewType::CombatReplay, DisplayMode::BATTLE},
    {ViewType::CombatReplayPending},
    {ViewType::Loading},
};
constexpr const ViewKind& KindOf(ViewType view) { return VIEW_KINDS[static_cast<int>(view)]; }
static_assert([] {
    for (const ViewKind& kind : VIEW_KINDS)
        if (&KindOf(kind.Type) != &kind) return false;
    return true;
}());

enum class TutorialStateType { Unknown, Active, Inactive };

}  // namespace qd
