#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// For dialogs that can't be used during an attack on the base. During an attack they don't open. A dialog that is
// already open closes as soon as the player has touched nothing for a moment. Such a dialog needs two things:
//     static bool CanOpen(MarketInitData&) { return BaseAttack::AllowsDialog(); }
//     {"is": "ClosesOnBaseAttack"}                      // beside the dialog, in its template
namespace BaseAttack {
// Returns false during an attack, and tells the player why. `message` is a key of "dialog.messagebox" in the data tree.
bool AllowsDialog(std::string_view message = "buap");
}  // namespace BaseAttack

class ClosesOnBaseAttack : public ZelBehaviour {
    DESCRIBED(ClosesOnBaseAttack, ZelBehaviour)
    DESCRIBED_END
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    void ResponseOnCombat(bool isInCombat) { mIsDue = isInCombat; }
    bool mIsDue = false;
};

}  // namespace qd
