#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"

namespace qd {

class BaseController;
class MysteryBoxController;

// Shows new boxes to players who have no workshop to open them in, and those that are still closed again with the next
// view. One for each session.
class NewBoxes : public Disposable {
public:
    explicit NewBoxes(BaseController& base);
private:
    void OnNewMysteryBox(MysteryBoxController& box);
    void DisplayMysteryBoxPopups();
    WeakRef<BaseController> mBase;
};

}  // namespace qd
