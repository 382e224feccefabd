#pragma once
#include "Game/Views/ViewSwitchWorker.h"

namespace qd {

// Shows the player one of their buildings, and chooses it.
class LocateModuleWorker : public BaseViewWorker {
public:
    explicit LocateModuleWorker(std::string_view moduleId) : mModuleId(moduleId) {}
    WorkResult DoWork() override;
private:
    const std::string mModuleId;
};

// The same from anywhere: the base is shown first.
void LocateModule(std::string_view moduleId);

}  // namespace qd
