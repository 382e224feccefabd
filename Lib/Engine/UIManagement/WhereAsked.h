#pragma once
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// Remembers the dialogs that were open when the player asked a server for another view. If they have opened another one
// since, a change of view would close it, with what was begun there. A dialog that was open then, behind others, isn't
// new.
class WhereAsked {
public:
    void Note() {
        mOpen.clear();
        if (const SceneObject* all = UIManager::Inst().UIRoot())
            for (DialogController* dialog : all->GetAllInSubtree<DialogController>(Inactive::INCLUDE))
                mOpen.emplace_back(dialog);
    }
    // Messages don't count, such as that the server doesn't answer, but the dialogs behind them do.
    bool HasPlayerGoneOn() const {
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
    std::vector<WeakRef<DialogController>> mOpen;  // objects, as a dialog of the same kind may have been opened since
};

}  // namespace qd
