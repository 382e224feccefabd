#pragma once
#include "Platform/Base/Slot.h"

namespace qd {
enum class ViewType;
}

// The heads-up display and what covers it.
namespace qd::doors::Hud {

inline Slot<void(ViewType target)> EnableLoadingScreen;
inline Slot<void()> DisableLoadingScreen;
inline Slot<void(float steps)> ItemFinishedLoading;     // of the 14 of a start
inline Slot<bool()> IsLoadingScreenActive;
inline Slot<void(bool isPaused)> PauseLoadingTexts;     // while the player chooses something
inline Slot<void(bool canTimeOut)> SetLoadingScreenTimeOut;
inline Slot<float()> TimeSinceLoadingScreenDisabled;    // seconds; 0 while it is up

}  // namespace qd::doors::Hud
