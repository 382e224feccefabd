#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Everything about an item, in front of any dialog: what it looks like, what it can do, what it needs. Of a blueprint it is what that
// makes, and the pieces that are still missing.
//     UIManager::Inst().QueueDialog(New<ItemPopupInitData>("/objects.GunB", "/objects.GunA"));
struct ItemPopupInitData : DialogInitProperties {
    explicit ItemPopupInitData(std::string_view item, std::string_view other = {}) : ItemPath(item), OtherPath(other) {}
    std::string ItemPath;                               // a definition, or what the player has
    std::string OtherPath;                              // what it is compared with
    struct Action {
        std::string Text;                               // "[/s.recycle]"
        Ref<Call> OnClick;
        std::string Look = "button.second";
    };
    std::vector<Action> Actions;                        // up to three buttons; each closes the popup first
};

}  // namespace qd
