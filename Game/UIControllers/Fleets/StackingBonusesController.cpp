#include "Game/UIControllers/Fleets/StackingBonusesController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

void StackingBonusesController::Count(std::string_view tag, std::string_view type, const std::string& item, bool isDestroyed) {
    auto bonus = std::ranges::find(mBonuses, tag, &Bonus::Tag);
    if (bonus == mBonuses.end()) bonus = mBonuses.insert(mBonuses.end(), {.Tag = std::string(tag)});
    if (bonus->Type.empty()) bonus->Type = type;
    bonus->Items.push_back(item);
    ++(isDestroyed ? bonus->Destroyed : bonus->Active);
}
// Parts may feed the bonuses of others, too, but only one's own parts say what a bonus is.
void StackingBonusesController::Scan(const Context* definition, bool isDestroyed, int number) {
    const Ref<Context> carried = definition ? definition->Exists("stackingBonuses") : nullptr;
    const auto* list = dynamic_cast<const IContextList*>(carried.Get());
    for (int i = 0; list && i < list->ListCount(); ++i) {
        const Ref<Context> bonus = carried->Exists(ToText(i));
        if (!bonus) continue;
        const std::string type = bonus->GetValueOrElse("type", ""), tag = bonus->GetValueOrElse("bonusTag", ""), others = bonus->GetValueOrElse("compatibleBonusTags", "");
        const std::string item = definition->GetValueOrElse("type", "") + (isDestroyed ? ",True," : ",False,") + ToText(number) + "," + ToText(definition->GetValueOrElse("stackingBonusCounts." + type, 0));
        if (!type.empty() && !tag.empty()) Count(tag, type, item, isDestroyed);
        for (const std::string_view part : Split(others, ',')) {
            std::string other(part);
            std::erase(other, ' ');
            if (!other.empty() && other != tag) Count(other, {}, item, isDestroyed);
        }
    }
}

// Destroyed ships count for nothing.
static float ValueOf(const Context& bonus, int active) {
    const int least = bonus.GetValueOrElse("bonusMinStacks", -1), most = bonus.GetValueOrElse("bonusMaxStacks", -1);
    if (least < 0 || most < 0 || active < least) return 0;
    const std::string effect = bonus.GetValueOrElse("bonusEffectContextPath", "");
    const float each = bonus.GetValueOrElse("bonusEffectRedirect." + effect, 0.f), full = bonus.GetValueOrElse("fullStackBonusRedirect." + effect, 0.f);
    return each * static_cast<float>(std::min(active, most)) + (active >= most ? full : 0);
}

void StackingBonusesController::SetFleet(const BaseFleetController& fleet) {
    mBonuses.clear();
    int number = 0;
    for (const auto& [slot, ship] : fleet.GetFleetShips()) {
        if (!ship->IsAvailableShip() || !ship->CurrentContext()) continue;
        const bool isDestroyed = ship->Node().GetValueOrElse("health", 0.f) <= 0;
        Scan(ship->Node().Exists("type"), isDestroyed, ++number);
        for (const EquipedComponent& part : ship->Equipment()) {
            const auto* object = dynamic_cast<const ObjectController*>(part.Component.Get());
            Scan(object && object->CurrentContext() ? object->Node().Exists("type") : nullptr, isDestroyed, ++number);
        }
    }
    if (std::exchange(mShown, mBonuses) == mBonuses) return;
    const Ref<ContextList> list = Context::Root().Get<ContextList>(PLACE);
    list->Clear();
    for (const Bonus& bonus : mBonuses) {
        const Context* definition = bonus.Type.empty() ? nullptr : Context::Root().Exists("objects." + bonus.Type);
        if (!definition) continue;
        const Ref<ContextMap> shown = New<ContextMap>();
        shown->SetItem("type", bonus.Type);
        shown->SetItem("redirect", ">!/objects." + bonus.Type);
        shown->SetItem("activeTally", bonus.Active);
        shown->SetItem("destroyedTally", bonus.Destroyed);
        shown->SetItem("value", ValueOf(*definition, bonus.Active));
        const Ref<ContextList> items = shown->Get<ContextList>("applicableItems");
        for (const std::string& item : bonus.Items) {
            const std::vector<std::string_view> parts = Split(item, ',');
            const Ref<ContextMap> one = New<ContextMap>();
            one->SetItem("redirect", ">!/objects." + std::string(parts[0]));        // its name and picture
            static constexpr std::string_view KEYS[] = {"type", "shipDestroyed", "id", "count"};
            for (size_t i = 0; i < std::size(KEYS); ++i) one->SetItem(KEYS[i], parts[i]);
            items->SetItem("NEW", one);
        }
        list->SetItem("NEW", shown);
    }
}

}  // namespace qd
