#pragma once
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// Remembers which dialogs are open, to find out later whether another one has been opened.
class OpenDialogsSnapshot {
public:
    void Take() {
        mOpen.clear();
        if (const SceneObject* all = UIManager::Inst().UIRoot())
            for (DialogController* dialog : all->GetAllInSubtree<DialogController>(Inactive::INCLUDE))
                mOpen.emplace_back(dialog);
    }
    // Whether the front dialog was opened after the snapshot. Ignores message popups.
    bool IsNewDialogOpen() const {
        // Layers with lower numbers contain dialogs, the others contain the heads-up display.
        constexpr int END_OF_DIALOGS = 80;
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
    // the dialogs themselves and not their tags, since a dialog that is closed and opened again has the same tag
    std::vector<WeakRef<DialogController>> mOpen;
};

}  // namespace qd
