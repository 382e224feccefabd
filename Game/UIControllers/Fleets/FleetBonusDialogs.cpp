// Dialogs about bonuses that ships get because they fly in the same fleet. One lists all bonuses of a fleet, the other
// the ships and parts that count for a bonus.
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Fleets/FleetDialogs.h"
#include "Lib/Core/Math/ColorUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Sprite.h"
#include <set>

namespace qd {

// A bar that shows how many ships and parts count for a bonus. Destroyed ships are shown in another colour behind the
// others. A mark shows how many are needed.
class ContextStackingBonusProgressComponent : public ContextBindComponent {
    DESCRIBED(ContextStackingBonusProgressComponent, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<Sprite>, m_BackgroundSprite);
    FIELD(WeakRef<Sprite>, m_ActiveProgressBar);
    FIELD(WeakRef<Sprite>, m_DestroyedProgressBar);
    FIELD(WeakRef<Widget>, m_MinIndicatorObject);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override {
        return "[activeTally][destroyedTally][redirect.bonusMaxStacks][redirect.bonusMinStacks]";
    }

    void UpdateValue(Context& bonus) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ContextStackingBonusProgressComponent>();
};

void ContextStackingBonusProgressComponent::UpdateValue(Context& bonus) {
    const int most = bonus.GetValueOrElse("redirect.bonusMaxStacks", 0),
              least = bonus.GetValueOrElse("redirect.bonusMinStacks", 0);
    if (most <= 0) return log.Error("A bonus without stacks can't be shown: ", bonus.GetValueOrElse("type", ""));
    const int active = std::clamp(bonus.GetValueOrElse("activeTally", 0), 0, most),
              destroyed = std::clamp(bonus.GetValueOrElse("destroyedTally", 0), 0, most - active);
    const auto part = [&](int stacks) { return static_cast<float>(stacks) / static_cast<float>(most); };
    if (m_ActiveProgressBar) {
        m_ActiveProgressBar->SetFillAmount(part(active));
        if (Color color; ColorUtils::TryHexToColor(bonus.GetValueOrElse("redirect.bonusColour", "4FD2FF"), color))
            m_ActiveProgressBar->SetColor(color);
    }
    if (m_DestroyedProgressBar) m_DestroyedProgressBar->SetFillAmount(destroyed > 0 ? part(active + destroyed) : 0);
    if (!m_MinIndicatorObject) return;
    m_MinIndicatorObject->Object().SetActive(least > 0);
    const auto width = static_cast<float>(m_BackgroundSprite->Width());
    m_MinIndicatorObject->Object().SetLocalPosition({(part(least) - 0.5f) * width, 0, 0});
}

// ---- All bonuses ----

class FleetBonusRowItem : public DynamicZelTableContextOnlyItem {
    DESCRIBED(FleetBonusRowItem, DynamicZelTableContextOnlyItem)
    METHOD(OnInfoClick);
    DESCRIBED_END
public:
    void OnInfoClick() { OpenDialog<FleetBonusInfoPopupInitData>(Data().Text()); }
};

class FleetBonusesDialogController : public DialogController {
    DESCRIBED(FleetBonusesDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_DynamicZelTable);

    DESCRIBED_END
    void InitDialog(FleetBonusesDialogInitData& record) {
        mPlace = record.ContextPath;
        ListBonuses();
    }
protected:
    void OnFrame() override {
        if (TimeManager::TimeFifthSecondPassed) ListBonuses();
    }
private:
    void ListBonuses() const {
        std::vector<std::string> paths;
        for (int i = 0; i < Context::Root().GetValueOrElse(mPlace + ".count", 0); ++i)
            paths.push_back(mPlace + "." + ToText(i));
        m_DynamicZelTable->ShowItems(paths);
    }

    std::string mPlace;
};

// ---- The ships and parts that count for a bonus. Each is listed once ----

class FleetBonusInfoPopupDialogController : public DialogController {
    DESCRIBED(FleetBonusInfoPopupDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ZelTable);

    DESCRIBED_END
    void InitDialog(FleetBonusInfoPopupInitData& record) {
        mPlace = record.ContextPath.substr(0, record.ContextPath.rfind('.'));
        mType = Context::Root().GetValueOrElse(record.ContextPath + ".type", "");
        ListItems();
    }
protected:
    void OnFrame() override {
        if (TimeManager::TimeFifthSecondPassed) ListItems();
    }
private:
    // Finds the bonus in the fleet's list, since its position there may have changed. If no ship counts for the bonus
    // any more, the dialog closes.
    void ListItems() {
        int index = 0;
        const int count = Context::Root().GetValueOrElse(mPlace + ".count", 0);
        const auto at = [&] { return mPlace + "." + ToText(index); };
        while (index < count && Context::Root().GetValueOrElse(at() + ".type", "") != mType) ++index;
        if (index == count) return Close();
        ContextPathComponent& shown = *Object().Get<ContextPathComponent>();
        if (shown.Path() != at()) shown.SetPath(at());
        const std::string place = at() + ".applicableItems";
        const Context* items = Context::Root().Exists(place);
        std::vector<std::string> paths;
        std::set<int> seen;
        for (int i = 0; items && i < items->GetValueOrElse("count", 0); ++i)
            if (seen.insert(items->GetValueOrElse(ToText(i) + ".id", -1)).second)
                paths.push_back(place + "." + ToText(i));
        m_ZelTable->ShowItems(paths);
    }

    std::string mPlace, mType;
};

static const RegisteredDialog BONUS_DIALOGS[] = {
    {"FleetBonuses", 35, 10, "UIAssets/Fleets/FleetBonusesDialog.template",
        &RegisteredDialogs::Add<FleetBonusesDialogController, FleetBonusesDialogInitData>},
    {"FleetBonusInfo", 35, 5, "UIAssets/Fleets/FleetBonusInfo.template",
        &RegisteredDialogs::Add<FleetBonusInfoPopupDialogController, FleetBonusInfoPopupInitData>},
};
static const RegisteredDialogs BONUSES(BONUS_DIALOGS);

DESCRIBE(ContextStackingBonusProgressComponent)
DESCRIBE(FleetBonusRowItem)
DESCRIBE(FleetBonusesDialogController)
DESCRIBE(FleetBonusInfoPopupDialogController)

}  // namespace qd
