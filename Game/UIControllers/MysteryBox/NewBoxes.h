#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"

namespace qd {

class BaseController;
class MysteryBoxController;
class ScheduledCall;

// Shows a new box at once to players who have no workshop to open it in, and those that are still closed with the next
// view. One for each session.
class NewBoxes : public Disposable {
public:
    explicit NewBoxes(BaseController& base);
    void Dispose() override;
private:
    void OnNewMysteryBox(MysteryBoxController& box);
    void DisplaySoon();
    void DisplayMysteryBoxPopups();
    WeakRef<BaseController> mBase;
    Ref<ScheduledCall> mAfterToasts;
};

}  // namespace qd
