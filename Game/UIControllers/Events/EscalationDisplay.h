#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class MetaEscalationController;

// Shows above a map the progress of an event that gets harder in waves. There is one object for each session.
class EscalationDisplay : public Disposable {
public:
    EscalationDisplay();
private:
    void ResponseOnView();
    void ResponseOnBase();
    void Show(MetaEscalationController& escalation);
};

}  // namespace qd
