#include "Game/UIControllers/System/MissingDialogMessage.h"
#include "Game/Doors/Popups.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static constexpr std::string_view TAG = "dialogMissing";

MissingDialogMessage::MissingDialogMessage() {
    UIManager::Inst().OnDialogMissing.Add<&MissingDialogMessage::ResponseOnMissing>(this);
}

void MissingDialogMessage::ResponseOnMissing(std::string_view tag) {
    if (tag.ends_with(TAG)) return;  // the dialog for this message can't be loaded, either
    doors::Popups::Show({.Tag = std::string(TAG), .Title = "[/s.dialog_mr_title]", .Message = "[/s.dialog_missing]"});
}

}  // namespace qd
