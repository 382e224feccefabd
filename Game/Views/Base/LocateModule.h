#pragma once
#include "Game/Views/ViewSwitchWorker.h"

namespace qd {

// Shows the player one of their buildings, and selects it.
class LocateModuleWorker : public BaseViewWorker {
public:
    explicit LocateModuleWorker(std::string_view moduleId) : mModuleId(moduleId) {}
    WorkResult DoWork() override;
private:
    const std::string mModuleId;
};

// Like `LocateModuleWorker`, but goes to the base first if another view is shown.
void LocateModule(std::string_view moduleId);

}  // namespace qd
