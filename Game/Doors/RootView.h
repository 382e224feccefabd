#pragma once
#include "Platform/Base/Slot.h"
#include <string_view>

// What the root view knows of the player's base.
namespace qd::doors::RootView {

inline Slot<int()> HomePlanetId;                        // its map
inline Slot<int(int flag)> FeatureState;                // the server's value of a feature flag, by its index
inline Slot<bool()> IsInitialBaseDataLoaded;

inline constexpr int FLAG_UDP_MODE = 19;

}  // namespace qd::doors::RootView
