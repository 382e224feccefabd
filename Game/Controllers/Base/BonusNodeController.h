#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// A deposit in the base, which a mine beside it uses up.
class BonusNodeController : public BaseGridPositionableController {
public:
    void Init() override;
    bool Dispatch(Tokens line) override {
        return LINES.Dispatch(*this, line) || BaseGridPositionableController::Dispatch(line);
    }
    bool HasOneCell() const override { return true; }
    std::string_view GetCurrentContextMenuState() const override;
private:
    void ResponseOnInstanceActivity(LineSubject, std::string_view name, double completed, double duration);
    void SetDepletionTime(double duration, double completed);
    void Wait();
    void ResponseOnUsedUp();
    static const LineTable<BonusNodeController> LINES;
    Countdown mProcess{*this};
};

}  // namespace qd
