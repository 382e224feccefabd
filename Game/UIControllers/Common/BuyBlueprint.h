#pragma once
#include "Lib/Engine/Components/Binding/ContextComponent.h"

namespace qd {

// Buys the missing pieces of a blueprint for coins, after asking the player. The component's path in the data tree is
// that of the blueprint, such as "/objects.BLU_X".
class BuyBlueprint : public ContextComponent {
    DESCRIBED(BuyBlueprint, ContextComponent)
    METHOD(OnBuyBlueprintPiecesClick);
    DESCRIBED_END
public:
    void OnBuyBlueprintPiecesClick();
private:
    void OnBuyBlueprintConfirm(std::string type);
};

}  // namespace qd
