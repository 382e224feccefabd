#include "Game/Controllers/Base/BonusNodeController.h"
#include "Game/Controllers/Base/Modules/BaseProcesses.h"

namespace qd {

const LineTable<BonusNodeController> BonusNodeController::LINES{
    // which part of the deposit is used up, and how long it lasts. NAME is update, or dispose if the deposit is gone
    {decltype(LINES)::On<&BonusNodeController::ResponseOnInstanceActivity>("a")},
};

void BonusNodeController::Init() {
    BaseGridPositionableController::Init();
    Wait();
}

void BonusNodeController::Wait() {
    mProcess.Stop();
    Write({{"depleting", 0}, {"curPow", 0}, {"cur", 1.f}, {"depleted", 0}});
}

// The deposit is shown as used up until the server sends its next state.
void BonusNodeController::ResponseOnUsedUp() {
    Wait();
    Node().SetItem("depleted", 1);
}

void BonusNodeController::ResponseOnInstanceActivity(
    LineSubject, std::string_view name, double completed, double duration) {
    if (name == "update") return SetDepletionTime(duration, completed);
    if (name != "dispose") return;
    OnMessageForViewRecieved(MessageForView::AsteroidDisposed);
    Dispose();
}

// `duration` is in seconds. It is 0 when the deposit is full again, and less than 0 while no module mines it.
void BonusNodeController::SetDepletionTime(double duration, double completed) {
    if (duration == 0) return Wait();
    const auto power = static_cast<float>(Node().GetValueOrElse("type.power", 0)), over = static_cast<float>(completed);
    Write({{"depleted", over >= 1 ? 1 : 0}, {"depleting", duration > 0 ? 1 : 0}});
    if (duration > 0)
        return mProcess.Start(
            New<AsteroidProcess>(power), duration, completed, Call::Make<&BonusNodeController::ResponseOnUsedUp>(this));
    mProcess.Stop();
    Write({{"curPow", ToInt((1 - over) * power)}, {"cur", over}, {"rem", -1.f}});
}

std::string_view BonusNodeController::GetCurrentContextMenuState() const {
    return CurrentContext() && Node().GetValueOrElse("depleted", 0) ? "depleted" : "normal";
}

}  // namespace qd
