#pragma once
#include "Platform/Base/Slot.h"
#include <string_view>

namespace qd {
enum class ViewType;
enum class TutorialStateType;
}

// What the root view knows of the player's base and of what is shown.
namespace qd::doors::RootView {

inline Slot<int()> HomePlanetId;                        // its map
inline Slot<int(int flag)> FeatureState;                // the server's value of a feature flag, by its index
inline Slot<bool()> IsInitialBaseDataLoaded;
inline Slot<ViewType()> CurrentViewType;
inline Slot<TutorialStateType()> TutorialState;
inline Slot<bool()> IsInBase;                           // the base is there, and no battle on the screen
inline Slot<bool(float seconds)> RanScriptWithin, FoughtWithin;         // it still goes on, or ended less long ago

// What the player's definitions say of finishing at once; seconds up to the free time cost nothing.
inline Slot<int(float seconds, float discount)> CalculateInstantCost;
inline Slot<int()> FreeTimeSeconds;

inline constexpr int FLAG_MODULE_VERSION = 6, FLAG_UDP_MODE = 19, FLAG_TOTAL_PLAYED_TRACKING_THRESHOLD = 47, FLAG_SHOULD_TRACK_FIRST_PVP_BATTLE = 48;

}  // namespace qd::doors::RootView
