#pragma once
#include "Game/UIControllers/Common/Cards/ScrollingCardDialogController.h"
#include "Game/UIControllers/Common/Order.h"
#include "Platform/Widgets/Label.h"

namespace qd {

class BaseObjectController;
class Context;
struct ConstructInitData;

// Shows a card for each building that the player can build. The one under construction comes first. The selected card
// is larger and has buttons.
class HandheldConstructDialogController : public ScrollingCardDialogController {
    DESCRIBED(HandheldConstructDialogController, ScrollingCardDialogController)
    FIELD(int, m_Growth) = 76;
    DESCRIBED_END
public:
    static bool CanOpen(ConstructInitData& record);  // false while the base is attacked
    void InitDialog(ConstructInitData& record);
    bool GoTo(ConstructInitData& record);
    static std::vector<std::string> ModuleList();  // paths of the listed buildings, such as "/objects.TYPE"
    void Choose(std::string_view path);
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
    void OnFrame() override;
    std::string GetCardType(const Value& item) const override;
    void HandleOnCardSelected(const Value&, std::string_view path) override { Choose(path); }
private:
    void ResponseOnCombat(bool isAttacked) {
        if (isAttacked) CloseAll();
    }
    void ResponseOnNewObject(BaseObjectController& object);
    void ResponseOnConstruction() { mHasChanged = true; }
    void ResponseOnBase();
    bool mHasChanged = true;
    std::vector<std::string> mModules;
    std::string mChosen;
};

class HandheldConstructItemCard : public ScrollingCardController {
    DESCRIBED(HandheldConstructItemCard, ScrollingCardController)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ConstructItem);
    // replaces `m_ConstructItem` while this building is under construction
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ConstructProcess);
    REQUIRED_FIELD(WeakRef<Label>, m_Count);  // how many of these buildings the player has, and how many are allowed
    // replaces the costs, and says why the player can't build another one
    REQUIRED_FIELD(WeakRef<Label>, m_Missing);
    FIELD(WeakRef<OrderButtons>, m_Order);
    // the buttons of the selected card; while another building is under construction, they show its remaining time
    FIELD(WeakRef<SceneObject>, m_Buttons);
    // These replace the buttons if the player gets the building with a rank, or buys it in the coin store.
    FIELD(WeakRef<SceneObject>, m_ByRank);
    FIELD(WeakRef<SceneObject>, m_ForCoins);
    FIELD(WeakRef<ContextPathComponent>, m_Bridge);  // leads to the bridge if the building needs a higher level of it
    METHOD(SpawnConstructPopup);
    METHOD(OnRanksClick);
    METHOD(OnCoinStoreClick);
    METHOD(OnInstantCurrentBuildClick);
    DESCRIBED_END
public:
    std::string Type() const;
    void SpawnConstructPopup();
    void OnInstantCurrentBuildClick();  // finishes the present construction for coins, so that the next one can begin
    void OnRanksClick();
    void OnCoinStoreClick();
protected:
    void Init() override;
    void OnCreated() override;
private:
    const Context* Definition() const;
    void Refresh();
    void OnConfirmConstruct(std::string_view type);
    void OnConfirmMines(std::string_view type);
};

}  // namespace qd
