#pragma once
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// The dialogs that were open as the player asked a server for another view. Who has opened one since then has gone on:
// the view would close it, with what was begun there. One that lay behind the others is no news.
class WhereAsked {
public:
    void Note() {
        mOpen.clear();
        if (const SceneObject* all = UIManager::Inst().UIRoot())
            for (DialogController* dialog : all->GetAllBelow<DialogController>(Inactive::INCLUDE))
                mOpen.emplace_back(dialog);
    }
    bool HasPlayerGoneOn() const {
        const std::string tag = UIManager::Inst().GetCurrentVisibleFullscreenDialogTag();
        if (tag.empty() || tag.find("Popup_") != tag.npos) return false;  // a message, such as that nobody answers
        const DialogPackage* seen = UIManager::Inst().GetDialogPackageWithTag(tag);
        const DialogController* dialog = seen ? seen->Dialog() : nullptr;
        const auto isSeen = [&](const WeakRef<DialogController>& open) { return open.Hold().Get() == dialog; };
        return !dialog || std::ranges::none_of(mOpen, isSeen);
    }
private:
    std::vector<WeakRef<DialogController>> mOpen;  // the same kind may be opened anew
};

}  // namespace qd
