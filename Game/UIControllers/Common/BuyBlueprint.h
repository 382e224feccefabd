#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"

namespace qd {

// Buys the pieces that are missing of the blueprint at its place, "/objects.BLU_X", for coins and after a question. It is hidden for one
// that is complete, and for what is no blueprint.
class BuyBlueprint : public ContextBindComponent {
    DESCRIBED(BuyBlueprint, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Buy);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Content);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Narrow);     // the pieces, beside the button
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Wide);       // the same while there is none
    METHOD(OnBuyBlueprintPiecesClick);
    DESCRIBED_END
    BuyBlueprint() { UpdateWhileDisabled = true; }
    void OnBuyBlueprintPiecesClick();
protected:
    std::string_view GetBindString() override { return "[type][cur][instance.curPieces][instance.completeCost.Coins.cost][/instances.base.Coins.cur]"; }
    void UpdateValue(Context& context) override;
private:
    int Price() const;                                  // less than 0 while the server hasn't said it: the player has none of its pieces
    void OnBuyBlueprintConfirm(std::string type);
};

}  // namespace qd
