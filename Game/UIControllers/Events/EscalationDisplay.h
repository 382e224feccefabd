#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class MetaEscalationController;

// Over a map where an event escalates stands how far it has come. One for each session.
class EscalationDisplay : public Disposable {
public:
    EscalationDisplay();
private:
    void ResponseOnView();
    void ResponseOnBase();
    void Show(MetaEscalationController& escalation);
};

}  // namespace qd
