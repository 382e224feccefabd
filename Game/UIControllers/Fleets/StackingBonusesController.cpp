#include "Game/UIControllers/Fleets/StackingBonusesController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

void StackingBonusesController::Count(std::string_view tag, std::string_view type, const Item& item) {
    auto bonus = std::ranges::find(mBonuses, tag, &Bonus::Tag);
    if (bonus == mBonuses.end()) bonus = mBonuses.insert(mBonuses.end(), {.Tag = std::string(tag)});
    if (bonus->Type.empty()) bonus->Type = type;
    bonus->Items.push_back(item);
    ++(item.IsDestroyed ? bonus->Destroyed : bonus->Active);
}

// Counts a ship or part for its own bonuses, and for the bonuses in its "compatibleBonusTags".
void StackingBonusesController::Scan(const Context* definition, bool isDestroyed, int number) {
    const Ref<Context> carried = definition ? definition->Exists("stackingBonuses") : nullptr;
    const auto* list = dynamic_cast<const IContextList*>(carried.Get());
    for (int i = 0; list && i < list->ListCount(); ++i) {
        const Ref<Context> bonus = carried->Exists(ToText(i));
        if (!bonus) continue;
        const std::string type = bonus->GetValueOrElse("type", ""), tag = bonus->GetValueOrElse("bonusTag", ""),
                          others = bonus->GetValueOrElse("compatibleBonusTags", "");
        const Item item{definition->GetValueOrElse("type", ""), isDestroyed, number,
            definition->GetValueOrElse("stackingBonusCounts." + type, 0)};
        if (!type.empty() && !tag.empty()) Count(tag, type, item);
        for (const std::string_view part : Split(others, ',')) {
            std::string other(part);
            std::erase(other, ' ');
            if (!other.empty() && other != tag) Count(other, {}, item);
        }
    }
}

// The value of a bonus. `active` is the number of parts that count, without those of destroyed ships.
static float ValueOf(const Context& bonus, int active) {
    const int least = bonus.GetValueOrElse("bonusMinStacks", -1), most = bonus.GetValueOrElse("bonusMaxStacks", -1);
    if (least < 0 || most < 0 || active < least) return 0;
    const std::string effect = bonus.GetValueOrElse("bonusEffectContextPath", "");
    const float each = bonus.GetValueOrElse("bonusEffectRedirect." + effect, 0.f),
                full = bonus.GetValueOrElse("fullStackBonusRedirect." + effect, 0.f);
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
    std::vector<Ref<Context>> all;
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
        for (const Item& item : bonus.Items) {
            const Ref<ContextMap> one = New<ContextMap>();
            // the item's name and picture are read from this path
            one->SetItem("redirect", ">!/objects." + item.Type);
            one->SetItem("type", item.Type);
            one->SetItem("shipDestroyed", item.IsDestroyed ? "True" : "False");
            one->SetItem("feeds", item.IsDestroyed ? "[/s.fleet_bonus_feeds_later]" : "[/s.fleet_bonus_feeds]");
            one->SetItem("id", item.Number);
            one->SetItem("count", item.Count);
            items->SetItem("NEW", one);
        }
        all.emplace_back(shown);
    }
    // Active bonuses come first, because the hangar shows only the first bonus.
    std::ranges::stable_partition(all, [](const auto& bonus) { return bonus->GetValueOrElse("value", 0.f) > 0; });
    Context::Root().Get<ContextList>(NODE_PATH)->Replace(all);
}

}  // namespace qd
