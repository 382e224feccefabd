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

// The parts of the interface that are shown over a view. `HOME`: the controls in the corners, the fleet tabs and the
// chat; `BATTLE`: those of a battle.
enum class DisplayMode { AS_BEFORE, HOME, BATTLE };

// What the rest of the game has to know about a type of view.
struct ViewKind {
    ViewType Type;
    DisplayMode Display = DisplayMode::AS_BEFORE;
    // the name of the view for `AudioStateMixer`; empty for battles, whose music depends on the place
    std::string_view Music = {};
    // Whether the change of views ends as soon as this view exists. This is false for a battle: `ChangeViewPending`
    // returns true until the battle ends.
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
