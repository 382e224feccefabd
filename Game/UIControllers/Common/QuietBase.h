#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// What needs a quiet base doesn't open while somebody attacks it, and closes when that begins and the hand rests:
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
