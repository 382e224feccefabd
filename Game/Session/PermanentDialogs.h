#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;

// Opens the dialogs that are always visible, as soon as the base is loaded.
class PermanentDialogs : public Disposable {
public:
    explicit PermanentDialogs(BaseController& base);
private:
    void ResponseOnInitialDataLoaded(bool isFullData);
    bool mAreOpen = false;
};

}  // namespace qd
