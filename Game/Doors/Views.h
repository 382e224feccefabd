#pragma once
#include "Platform/Base/Slot.h"

// Shows the player another part of the game. The root view opens this door.
namespace qd::doors::Views {

inline Slot<void()> RequestBaseView;
inline Slot<void(int mapId)> RequestMetaView;           // a planet or a sector

}  // namespace qd::doors::Views
