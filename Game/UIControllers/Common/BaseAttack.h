#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// For dialogs that can't be used while somebody attacks the base. They don't open during an attack. If one begins, they
// close as soon as the player touches nothing:
//     static bool CanOpen(MarketInitData&) { return BaseAttack::AllowsDialog("buaim"); }
//     {"is": "ClosesWithAttack"}                      // beside the dialog, in its template
namespace BaseAttack {
// False during an attack. The player then reads this message, which is one of "dialog.messagebox".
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
