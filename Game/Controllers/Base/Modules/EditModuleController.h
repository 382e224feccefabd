#pragma once
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Overweight.h"
#include "Game/Controllers/Base/Ships/EditSession.h"

namespace qd {

class ModifiedPrice;

// A design: changes of a building's equipment that the player hasn't ordered yet. Everything else in the design is as
// in the building. The server keeps only one design at a time.
class EditModuleController : public ModuleController {
    using Text = std::string_view;
public:
    EditModuleController();
    ~EditModuleController() override;
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || ModuleController::DispatchEvent(line);
    }
    void OnPropertySet(Text name, const Value& value) override;
    bool IsEditPreview() const override { return true; }
    bool IsTypeReady() const { return mIsTypeReady; }  // the server has sent which building is changed
    bool IsMassOk() const { return IsMassWithinLimit(CurrentContext()); }
    // The ids of the items that this design takes from the player's inventory.
    const std::vector<std::string>& EquipmentTokens() const { return mSession.Tokens(); }
    bool CanEquipItem(Text itemType) const override;
    void RefitModule(bool instant) override;
    void BuyResourcesAndRefit();  // buys the resources that the player lacks, then refits the building
    void Cancel() { mSession.Cancel(); }

    Event<> OnOverweight, OnTokensChanged;
protected:
    void OnComponentEquipped(const EquipedComponent& entry) override;
private:
    static const LineTable<EditModuleController> EVENTS;
    void ResponseOnReady();
    void ResponseOnEdit();
    void ResponseOnTimesChanged(LineSubject, std::optional<Text> path) { mSession.ForgetTimes(path); }
    void ResponseOnMass();
    void OnOfferAnswered(bool isBought);
    // Counts the building's slots of each kind: "weapslots", "shieldslots", "spawnerslots".
    void CountSlots();
    void SumHealth() {
        Node().SetItem(
            "totalHealth", Node().GetValueOrElse("type.health", 0) + Node().GetValueOrElse("armor_health", 0));
    }

    EditSession mSession{*this};
    std::vector<Ref<ModifiedPrice>> mPrices;
    // The design can be shown once the server has sent both the building's type and the line "end". They come in any
    // order.
    bool mIsTypeReady = false, mHasArrived = false;
    OverweightWarningState mOverweightWarning;
};

}  // namespace qd
