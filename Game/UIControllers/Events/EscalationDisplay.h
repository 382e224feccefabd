#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class MetaEscalationController;

// Shows the progress of an event that gets harder in several waves. The panel is above the event's map. There is one
// object for each session.
class EscalationDisplay : public Disposable {
public:
    EscalationDisplay();
private:
    void ResponseOnView();
    void ResponseOnBase();
    void Show(MetaEscalationController& escalation);
};

}  // namespace qd
