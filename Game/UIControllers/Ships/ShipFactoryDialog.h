#pragma once
#include "Game/UIControllers/Common/PaperDoll/OutfitArea.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class EditHullController;

// The shipyard: the player chooses a hull, fits it out and builds it. What they see is the design that the server keeps; it ends with
// the dialog.
class ShipFactoryDialog : public DialogController {
    DESCRIBED(ShipFactoryDialog, DialogController)
public:
    REQUIRED_FIELD(WeakRef<OutfitArea>, m_Area);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Design);            // all below it shows the design
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Hulls);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Parts);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Build);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_BuildNow);
    METHOD(OnBuildClick);
    METHOD(OnBuildNowClick);
    DESCRIBED_END

    static void Open();
    static bool CanOpen();                              // there is a factory, and nobody attacks the base
    void OnBuildClick();
    void OnBuildNowClick();                             // for coins, after the question
protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    void ResponseOnCombat(bool isAttacked) { if (isAttacked) Close(); }
    void ResponseOnHull(const Value& item, std::string_view path);
    void ResponseOnDesign(std::string_view id);
    void Build(bool isInstant);
    void BuildNow(Ref<EditHullController> design, int coins);            // what the player has agreed to pay at most
    void Refresh();
    WeakRef<EditHullController> mDesign;
};

}  // namespace qd
