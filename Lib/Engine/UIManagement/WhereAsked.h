#pragma once
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// The dialog in which the player has asked a server for another view. Who has opened one since then has gone on: the
// view would close it, with what was begun there.
class WhereAsked {
public:
    void Note() { mDialog = Find(UIManager::Inst().GetCurrentVisibleFullscreenDialogTag()); }
    bool HasPlayerGoneOn() const {
        const std::string opened = UIManager::Inst().GetCurrentVisibleFullscreenDialogTag();
        const bool isMessage = opened.find("Popup_") != opened.npos;  // such as that nobody answers
        return !opened.empty() && Find(opened) != mDialog.Get() && !isMessage;
    }
private:
    static DialogPackage* Find(std::string_view tag) { return UIManager::Inst().GetDialogPackageWithTag(tag); }
    WeakRef<DialogPackage> mDialog;  // the same kind may have been opened anew
};

}  // namespace qd
