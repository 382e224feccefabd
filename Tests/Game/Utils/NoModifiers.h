// The data tree before there is any discount or bonus.
#pragma once
#include "Game/Utils/Prices/CostModifier.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

inline void ResetModifiers() {
    Context::ResetStaticDataContext();
    for (std::string_view key : {"time", "cost"})
        Context::Root().SetItem("static.emptyModifierValue." + std::string(key), 1.0f);
    Context::Root()
        .Get<ContextMapWithDefault>("static.defaultModifierSubCat")
        ->SetItem("_default", ">!/static.emptyModifierValue");
    CostModifier::RecreateSingleton();
}

}  // namespace qd
