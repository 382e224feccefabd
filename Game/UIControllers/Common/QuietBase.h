#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// Dialogs that need a quiet base don't open while somebody attacks it. They close when an attack begins, once the
// player touches nothing:
//     static bool CanOpen(MarketInitData&) { return QuietBase::LetsOpen("buaim"); }
//     {"is": "ClosesWithAttack"}                      // beside the dialog, in its template
namespace QuietBase {
// False during an attack: then the player reads that message, one of "dialog.messagebox".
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
