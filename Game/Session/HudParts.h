#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;

// Opens the dialogs that are always visible, as soon as the base is loaded.
class HudParts : public Disposable {
public:
    explicit HudParts(BaseController& base);
private:
    void ResponseOnInitialDataLoaded(bool isFullData);
    bool mAreOpen = false;
};

}  // namespace qd
