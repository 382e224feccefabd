#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// For dialogs that can't be used while somebody attacks the base. They don't open then. If an attack begins, they close
// as soon as the player touches nothing:
//     static bool CanOpen(MarketInitData&) { return QuietBase::LetsOpen("buaim"); }
//     {"is": "ClosesWithAttack"}                      // beside the dialog, in its template
namespace QuietBase {
// False during an attack. Then the player gets this message, which is one of "dialog.messagebox".
bool LetsOpen(std::string_view message = "buap");
}  // namespace QuietBase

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
