#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;

// Opens the dialogs that stay open all the time, once the base is known.
class HudParts : public Disposable {
public:
    explicit HudParts(BaseController& base);
private:
    void ResponseOnInitialDataLoaded(bool isFullData);
    bool mAreOpen = false;
};

}  // namespace qd
