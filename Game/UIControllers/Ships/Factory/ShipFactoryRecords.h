// What the ship factory is opened with:
//     UIManager::Inst().QueueDialog(New<EditNewShipInitData>());              // a new ship
//     UIManager::Inst().QueueDialog(New<RefitShipInitData>(ship));
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

class BaseShipController;

struct ShipFactoryInitData : DialogInitProperties {
    bool CanLoadDialog() override;                      // not while somebody attacks the base, nor without power: a popup says so
    bool TemplateReadyShouldContinueLoad() override;
    void OnDialogLoaded(DialogController* dialog) override;
    virtual bool IsRefit() const = 0;
};
struct EditNewShipInitData : ShipFactoryInitData {
    std::string ShipType;                               // one that can't be built is replaced
    void PreInit() override;
    bool CanLoadDialog() override;
    bool IsRefit() const override { return false; }
};
struct RefitShipInitData : ShipFactoryInitData {
    explicit RefitShipInitData(const BaseShipController& ship);
    const std::string ShipId;
    bool CanLoadDialog() override { return mIsValid && ShipFactoryInitData::CanLoadDialog(); }
    bool IsRefit() const override { return true; }
private:
    const bool mIsValid;
};

}  // namespace qd
