#pragma once
#include "Lib/Engine/Components/Binding/ContextComponent.h"

namespace qd {

// Buys the pieces that are missing of the blueprint at its place, "/objects.BLU_X", for coins and after a question.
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
