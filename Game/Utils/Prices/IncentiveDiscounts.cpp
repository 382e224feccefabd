#include "Game/Utils/Prices/IncentiveDiscounts.h"
#include "Platform/Base/Text.h"

namespace qd {

std::vector<CostModifier::CurrentModifier> IncentiveDiscounts::Read(const std::string& list, std::string_view source) {
    std::vector<CostModifier::CurrentModifier> modifiers;
    const Context* records = Context::Root().Exists(list + ".mods");
    if (!records) return modifiers;
    const int count = Context::Root().GetValueOrElse(list + ".modCount", 0);
    std::vector<std::string> keys;
    for (const std::string_view key : records->Keys())
        if (records->Exists(key)) keys.emplace_back(key);  // a server may also send single values there
    for (const std::string& key : keys) {
        int index = 0;
        if (FromText(key, index) && index >= count) continue;
        const std::string place = list + ".mods." + key;
        modifiers.push_back(CostModifier::ReadRecord(*Context::Root().Get(place), place, source, "npidesc"));
    }
    return modifiers;
}

bool IncentiveDiscounts::Apply(const std::string& list) {
    End();
    if (!Context::Root().Exists(list + ".mods")) return false;
    mModifiers = Read(list, mSource);
    for (const CostModifier::CurrentModifier& modifier : mModifiers) CostModifier::Inst().AddActivityModifier(modifier);
    return true;
}

void IncentiveDiscounts::End() {
    for (const CostModifier::CurrentModifier& modifier : std::exchange(mModifiers, {}))
        CostModifier::Inst().OnModifierEnd(
            modifier.category, modifier.subCategory, modifier.contextPath, modifier.currency);
}

}  // namespace qd
