#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

void PutIntoQueue(DialogInitProperties& record, int priority, int place, std::string_view tag) {
    const DialogQueue* queue = UIManager::Inst().FindQueueWithPriority(priority);
    const int open = queue ? static_cast<int>(queue->DialogCount()) : 0;
    record.DialogLayerOverride = DialogInitLayerOverride{priority, place - open};
    record.DialogTagOverride = std::string(tag) + std::to_string(open);
}

// The question whether to spend coins is in the same queue, at place 5. So it opens in front of these dialogs.
void PutInFront(DialogInitProperties& record) { PutIntoQueue(record, 30, 25, "InFront_"); }

MysteryUnboxInitData::MysteryUnboxInitData(std::string_view boxId, std::string_view openedFrom)
    : BoxId(boxId), OpenedFrom(openedFrom) {
    DialogTagOverride = TagOf(boxId);
    DialogLayerOverride = {UNBOX_DIALOGS, BOX_PRIORITY++};
}

MysteryUnboxAllInitData::MysteryUnboxAllInitData(std::string_view boxId, int quantity)
    : TargetMysteryBox(boxId), TargetBoxQuantity(quantity) {
    DialogLayerOverride = {MysteryUnboxInitData::UNBOX_DIALOGS, MysteryUnboxInitData::BOX_PRIORITY};
}

static std::string FromRoot(std::string_view path) { return (path.starts_with('/') ? "" : "/") + std::string(path); }

TimeTokensUsageDialogInitData::TimeTokensUsageDialogInitData(
    std::string_view building, std::string_view targetTimeToken)
    : BuildingContextPath(FromRoot(building)), TargetTimeToken(targetTimeToken) {}

}  // namespace qd
