#pragma once
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// Remembers which dialogs are open when a server is asked for another view. If the player opens another dialog before
// the answer comes, a change of view would close it, with all that the player has begun there.
class DialogSnapshot {
public:
    void Take() {
        mOpen.clear();
        if (const SceneObject* all = UIManager::Inst().UIRoot())
            for (DialogController* dialog : all->GetAllInSubtree<DialogController>(Inactive::INCLUDE))
                mOpen.emplace_back(dialog);
    }
    // Whether the front dialog was opened after the snapshot. Popups with messages are ignored.
    bool IsNewDialogOpen() const {
        constexpr int END_OF_DIALOGS = 80;  // layers with lower numbers have dialogs, the others the heads-up display
        for (int layer = 0; layer < END_OF_DIALOGS; ++layer) {
            const DialogQueue* queue = UIManager::Inst().FindQueueWithPriority(layer);
            if (!queue || queue->Has(DialogQueue::HUDLayer | DialogQueue::IsDebugLayer)) continue;
            for (const Ref<DialogPackage>& package : queue->Packages())
                if (package->IsOpen() && package->Tag().find("Popup_") == std::string::npos) return IsNew(*package);
        }
        return false;
    }
private:
    bool IsNew(const DialogPackage& package) const {
        const auto isIt = [&](const WeakRef<DialogController>& open) { return open.Hold().Get() == package.Dialog(); };
        return !package.Dialog() || std::ranges::none_of(mOpen, isIt);
    }
    std::vector<WeakRef<DialogController>> mOpen;  // objects, not tags, as a new dialog may have the same tag
};

}  // namespace qd
