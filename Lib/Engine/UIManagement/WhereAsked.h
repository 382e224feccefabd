#pragma once
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// The dialog in which the player has asked a server for another view. Who has opened one since then has gone on: the
// view would close it, with what was begun there.
class WhereAsked {
public:
    void Note() { mDialog = UIManager::Inst().GetCurrentVisibleFullscreenDialogTag(); }
    bool HasPlayerGoneOn() const {
        const std::string opened = UIManager::Inst().GetCurrentVisibleFullscreenDialogTag();
        const bool isMessage = opened.find("Popup_") != opened.npos;  // such as that nobody answers
        return !opened.empty() && opened != mDialog && !isMessage;
    }
private:
    std::string mDialog;
};

}  // namespace qd
