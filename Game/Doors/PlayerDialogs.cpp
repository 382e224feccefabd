#include "Game/Doors/PlayerDialogs.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

void PeopleInitData::Open(std::string_view startTab, std::string_view playerId) {
    UIManager::Inst().QueueDialog(New<PeopleInitData>(startTab, playerId));
}

}  // namespace qd
