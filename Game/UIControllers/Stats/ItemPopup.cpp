#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Skins.h"
#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Stats/HullMarks.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static void ShowSkin(std::string_view path) { OpenDialog<SkinPreviewInitData>(path); }

// Completes the server's stats for a ship that is sold with its parts. Returns their path, or an empty text if the
// server hasn't sent any.
static std::string CompleteShipStats(const std::string& offer) {
    const Context& row = Context::Root().At(offer);
    Context* figures = Context::Root().Exists(offer + ".shipStats");
    if (!figures) return {};
    if (!figures->Exists("type")) figures->SetItem("type", ">!/objects." + row.GetValueOrElse("type.type", ""));
    // if the server hasn't sent a value, the hull's own value is used
    for (const char* number : {"dps", "speed", "mass", "shield_health"})
        if (!figures->Item(number)) figures->SetItem(number, row.GetValueOrElse("type." + std::string(number), 0));
    figures->SetItem("totalHealth", figures->GetValueOrElse("armor_health", 0) + row.GetValueOrElse("type.health", 0));
    return offer + ".shipStats";
}

class ItemPopup : public DialogController {
    DESCRIBED(ItemPopup, DialogController)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Item);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Blueprint);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Ship);
    REQUIRED_FIELD(WeakRef<StatsList>, m_Stats);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_StatsItem);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Bonuses);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Other);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Doll);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Needs);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Buttons);
    METHOD(OnFirstAction);
    METHOD(OnSecondAction);
    METHOD(OnThirdAction);
    DESCRIBED_END

    void InitDialog(ItemPopupInitData& record) {
        const Context* node = Context::Root().Exists(record.ItemPath);
        if (!node) return Close();
        // whether the player is offered a hull with parts
        const bool isOffered = !node->GetValueOrElse("fitted", "").empty();
        std::string ship = node->Exists("type") && node->GetValueOrElse("type.tag", "") == "Hull" ? record.ItemPath
                                                                                                  : "";
        if (isOffered) ship = CompleteShipStats(record.ItemPath);
        const std::string doll = isOffered ? record.ItemPath : ship;
        // an item that the player owns has its definition at the key "type"
        if (node->Exists("type")) record.ItemPath += ".type";
        const Context& item = Context::Root().At(record.ItemPath);
        const bool isBlueprint = item.GetValueOrElse("tag", "") == "Blueprint";
        const std::string shown = isBlueprint && item.Exists("finalItemType") ? record.ItemPath + ".finalItemType"
                                                                              : record.ItemPath;
        if (isBlueprint) {
            m_Blueprint->SetPath(record.ItemPath);
            mBlueprint = item.GetValueOrElse("type", "");
            if (const Ref<BaseController> base = doors::RootView::Base())
                base->OnBlueprintComplete.Add<&ItemPopup::OnBlueprintComplete>(this);
            const std::vector<std::string> marks = HullMarks::AvailableOf(
                Context::Root().GetValueOrElse(shown + ".type", ""));
            m_Stats->SetHighest(marks.empty() ? "" : "/objects." + marks.back());
        }
        // Spare parts and refit kits have no stats. So this shows the stats of the item for which they are used.
        const std::string product = shown + ".finalItemType";
        const bool isToken = item.GetValueOrElse("tag", "") == "Consumable"
            && item.GetValueOrElse("keyStats", "").empty()
            && !Context::Root().GetValueOrElse(product + ".keyStats", "").empty();
        const std::string able = isToken ? product : shown;
        m_Item->SetPath(shown);
        m_StatsItem->SetPath(able);
        m_Needs->SetActive(!isBlueprint && ship.empty());
        m_Stats->Object().SetActive(ship.empty());  // for a ship with parts, the hull's own stats would be wrong
        m_Bonuses->SetPath(ship.empty() ? able : "/");
        if (!ship.empty()) m_Ship->SetPath(ship);
        if (!doll.empty()) m_Doll->SetPath(doll);
        const bool isCompared = Context::Root().Exists(record.OtherPath) && !record.OtherPath.empty();
        m_Other->SetPath(isCompared ? record.OtherPath : "/");
        m_Stats->SetOther(isCompared ? record.OtherPath : "");

        mActions = record.Actions;
        if (Context::Root().GetValueOrElse(shown + ".category", "") == "skin")
            mActions.push_back({"[/s.skin_preview_all]", Call::Make<&ShowSkin>(nullptr, shown), "button.second"});
        const auto& buttons = m_Buttons->Children();
        for (size_t i = 0; i < buttons.size(); ++i) {
            buttons[i]->SetActive(i < mActions.size());
            if (i >= mActions.size()) continue;
            if (auto* button = buttons[i]->Get<SimpleButton>()) button->LabelComponent->SetText(mActions[i].Text);
            if (auto* look = buttons[i]->Get<Sprite>()) look->SetName(mActions[i].Look);
        }
        m_Buttons->SetActive(!mActions.empty());
    }

    void OnFirstAction() { Do(0); }

    void OnSecondAction() { Do(1); }

    void OnThirdAction() { Do(2); }
protected:
    // A button is hidden when the object on which it acts, such as a ship's design, no longer exists.
    void OnFrame() override {
        for (size_t i = 0; i < mActions.size(); ++i)
            if (mActions[i].OnClick->IsCallbackTargetDisposed()) m_Buttons->Children()[i]->SetActive(false);
    }
private:
    void OnBlueprintComplete(BlueprintController& /*blueprint*/, std::string_view type) {
        if (type == mBlueprint) Close();
    }

    void Do(size_t index) {
        const Ref<Call> call = index < mActions.size() ? mActions[index].OnClick : nullptr;
        Close();
        if (call) call->Process();
    }

    std::vector<ItemPopupInitData::Action> mActions;
    std::string mBlueprint;
};
DESCRIBE(ItemPopup)

static const RegisteredDialog ITEM_POPUPS[] = {
    {"StatsPopup", 45, 0, "UIAssets/Stats/ItemPopup.template", &RegisteredDialogs::Add<ItemPopup, ItemPopupInitData>}};
static const RegisteredDialogs ITEMS(ITEM_POPUPS);

}  // namespace qd
