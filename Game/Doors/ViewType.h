#pragma once

namespace qd {

// What the player looks at.
enum class ViewType { None, Base, Planet, Sector, Combat, CombatTutorial, BaseCombat, CombatReplay, CombatReplayPending, Loading };

enum class TutorialStateType { Unknown, Active, Inactive };

}  // namespace qd
