#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class MetaEscalationController;

// Shows above a map how far an event that escalates there has come. One for each session.
class EscalationDisplay : public Disposable {
public:
    EscalationDisplay();
private:
    void ResponseOnView();
    void ResponseOnBase();
    void Show(MetaEscalationController& escalation);
};

}  // namespace qd
