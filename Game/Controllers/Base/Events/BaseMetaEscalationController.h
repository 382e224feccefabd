#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Events/Activities/ActivityThemes.h"

namespace qd {

// An event on a map that gets harder from phase to phase. This object knows what players have to do in each phase, and
// `MetaEscalationController` knows how far they have come.
class BaseMetaEscalationController : public BaseObjectController {
public:
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    void OnPropertySet(std::string_view name, const Value& value) override;
    std::string SchedulerId() const { return Node().GetValueOrElse("schId", ""); }
    std::string CategoryId() const { return Node().GetValueOrElse("catId", ""); }
private:
    static const LineTable<BaseMetaEscalationController> EVENTS;
    void ResponseOnPhaseInfo(LineSubject, int index, std::string_view phase, std::string_view id,
        std::string_view theme, std::string_view packet);
    void ResponseOnCompletedData(LineSubject) { SetEventActivityTheme(Id(), CategoryId() + "-" + SchedulerId()); }
};

}  // namespace qd
