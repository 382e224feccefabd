#include "Game/Doors/AskedDialogs.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

void PutBeforeOpen(DialogInitProperties& record, int place, std::string_view tag) {
    constexpr int LARGE_DIALOGS = 50;
    UIManager& manager = UIManager::Inst();
    const DialogQueue* queue = manager.FindQueueWithPriority(LARGE_DIALOGS);
    const DialogPackage* first = queue ? queue->GetNextDialogInQueue() : nullptr;
    if (!first || first->Tag() == tag) return;
    record.DialogLayerOverride = DialogInitLayerOverride{LARGE_DIALOGS, std::min(place, first->SubPriority())};
    if (queue->GetDialogPackageByTag(tag)) manager.CloseDialogWithTag(tag);
}

}  // namespace qd
