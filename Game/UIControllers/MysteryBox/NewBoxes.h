#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"

namespace qd {

class BaseController;
class MysteryBoxController;

// Shows a new box at once to players who have no workshop to open it in, and those that are still closed with the next view. One for
// each session.
class NewBoxes : public Disposable {
public:
    explicit NewBoxes(BaseController& base);
private:
    void OnNewMysteryBox(MysteryBoxController& box) const;
    void DisplayMysteryBoxPopups() const;
    WeakRef<BaseController> mBase;
};

}  // namespace qd
