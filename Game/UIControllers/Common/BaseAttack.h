#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// Keeps dialogs closed that can't be used during an attack on the base. They don't open then, and if an attack begins,
// they close as soon as the player touches nothing. Such a dialog needs two things:
//     static bool CanOpen(MarketInitData&) { return BaseAttack::AllowsDialog("buaim"); }
//     {"is": "ClosesWithAttack"}                      // beside the dialog, in its template
namespace BaseAttack {
// False during an attack. The player is then shown `message`, which is a key of "dialog.messagebox".
bool AllowsDialog(std::string_view message = "buap");
}  // namespace BaseAttack

class ClosesWithAttack : public ZelBehaviour {
    DESCRIBED(ClosesWithAttack, ZelBehaviour)
    DESCRIBED_END
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    void ResponseOnCombat(bool isInCombat) { mIsDue = isInCombat; }
    bool mIsDue = false;
};

}  // namespace qd
