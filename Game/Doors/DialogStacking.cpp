#include "Game/Doors/DialogStacking.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

void PutInFrontOfLarge(DialogInitProperties& record, int place, std::string_view tag) {
    constexpr int LARGE_DIALOGS = 50;
    UIManager& manager = UIManager::Inst();
    const DialogQueue* queue = manager.FindQueueWithPriority(LARGE_DIALOGS);
    const DialogPackage* first = queue ? queue->GetNextDialogInQueue() : nullptr;
    if (!first || first->Tag() == tag) return;
    record.DialogLayerOverride = DialogInitLayerOverride{LARGE_DIALOGS, std::min(place, first->SubPriority())};
    if (queue->GetDialogPackageByTag(tag)) manager.CloseDialogWithTag(tag);
}

void CloseDialogsBeforeStore(const DialogController* kept) {
    for (const int priority : {35, 43, 44, 45}) {
        const DialogQueue* queue = UIManager::Inst().FindQueueWithPriority(priority);
        for (const Ref<DialogPackage>& package :
            queue ? std::vector(queue->Packages()) : std::vector<Ref<DialogPackage>>())
            if (const Ref<DialogController> dialog = package->Dialog(); dialog && dialog.Get() != kept) dialog->Close();
    }
}

void CloseFrontDialogs() {
    std::vector<std::string> tags;
    if (const DialogQueue* queue = UIManager::Inst().FindQueueWithPriority(30))
        for (const Ref<DialogPackage>& package : queue->Packages())
            if (package->Tag().starts_with("InFront_")) tags.push_back(package->Tag());
    for (const std::string& tag : tags) UIManager::Inst().CloseDialogWithTag(tag);
}

void OpenLargeDialog(const Ref<DialogInitProperties>& record, int place, std::string_view tag) {
    CloseFrontDialogs();
    CloseDialogsBeforeStore();
    PutInFrontOfLarge(*record, place, tag);
    UIManager::Inst().QueueDialog(record);
}

}  // namespace qd
