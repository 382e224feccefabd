#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/DialogStacking.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

void PeopleInitData::Open(std::string_view startTab, std::string_view playerId) {
    const auto people = New<PeopleInitData>(startTab, playerId);
    PutInFrontOfLarge(*people, 10, TAG);
    UIManager::Inst().QueueDialog(people);
}

}  // namespace qd
