#include "Game/Doors/DialogStacking.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// A badge that shows where the player can get an item. A press leads to the fleets of an event that carry the item, or
// else to a market that sells it. If there is neither, the badge is hidden.
class MarketAvailabilityComponent : public ContextBindComponent {
    DESCRIBED(MarketAvailabilityComponent, ContextBindComponent)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Badge);
    REQUIRED_FIELD(WeakRef<Label>, m_Label);
    METHOD(GoThere);
    DESCRIBED_END
public:
    static constexpr std::string_view BIND_STRING = "[inMarketCount][inZezuRoduCount]";

    void GoThere() {
        const Context* item = BoundContext();
        if (!item) return;
        if (IsCarriedByEventFleets(*item)) return ItemActions::FindFleet(*item);
        const std::string place = item->GetValueOrElse("inMarketList.0", "");
        const size_t dot = place.find('.');
        const auto market = New<ItemMarketInitData>(place.substr(0, dot));
        if (dot != place.npos) (void)FromText(std::string_view(place).substr(dot + 1), market->JumpIndex);
        OpenLargeDialog(market, 8, "MarketItem");
    }
protected:
    std::string_view GetBindString() override { return BIND_STRING; }

    void UpdateValue(Context& context) override {
        std::string text;
        if (IsCarriedByEventFleets(context)) text = Context::Root().Process("[/s.find_target]");
        else if (context.GetValueOrElse("inMarketCount", 0) > 0)
            text = NameMarket(context.GetValueOrElse("inMarketList.0", ""));
        m_Badge->SetActive(!text.empty());
        m_Label->SetText(text);
    }
private:
    // If fleets of an event carry the item, the badge leads to them and not to a market.
    static bool IsCarriedByEventFleets(const Context& item) { return item.GetValueOrElse("inZezuRoduCount", 0) > 0; }

    static std::string NameMarket(std::string_view place) {
        const std::string market(place.substr(0, place.find('.')));
        const std::string keeper = Context::Root().GetValueOrElse(
            "instances.base.ItemMarket.cat." + market + ".themePath.title", "");
        return keeper.empty() ? "" : Context::Filled("[/s.store_at]", {keeper});
    }
};
DESCRIBE(MarketAvailabilityComponent)

}  // namespace qd
