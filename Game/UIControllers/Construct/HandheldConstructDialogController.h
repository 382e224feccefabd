#pragma once
#include "Game/UIControllers/Common/Cards/ScrollingCardDialogController.h"
#include "Game/UIControllers/Common/Order.h"
#include "Platform/Widgets/Label.h"

namespace qd {

class BaseObjectController;
class Context;
struct ConstructInitData;

// What the player can build, a card for each: what is being built now comes first. The chosen card is larger and has
// the buttons.
class HandheldConstructDialogController : public ScrollingCardDialogController {
    DESCRIBED(HandheldConstructDialogController, ScrollingCardDialogController)
    FIELD(int, m_Growth) = 76;  // how much wider the chosen card is
    DESCRIBED_END
public:
    static bool CanOpen(ConstructInitData& record);  // not while the base is attacked
    void InitDialog(ConstructInitData& record);
    bool GoTo(ConstructInitData& record);
    static std::vector<std::string> ModuleList();  // the paths of the listed buildings, "/objects.TYPE"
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
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ConstructItem);     // shows what the building costs
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ConstructProcess);  // shown instead while such a building is being built
    REQUIRED_FIELD(WeakRef<Label>, m_Count);                   // how many of it the player has and may have
    REQUIRED_FIELD(WeakRef<Label>, m_Missing);                 // or why the player can't build another one
    FIELD(WeakRef<OrderButtons>, m_Order);
    // The buttons of the chosen card, which also show the time while another one is being built.
    FIELD(WeakRef<SceneObject>, m_Buttons);
    // Replace the buttons if the building comes with a rank, or is sold in the coin store.
    FIELD(WeakRef<SceneObject>, m_ByRank);
    FIELD(WeakRef<SceneObject>, m_ForCoins);
    METHOD(SpawnConstructPopup);
    METHOD(OnRanksClick);
    METHOD(OnCoinStoreClick);
    METHOD(OnInstantCurrentBuildClick);
    DESCRIBED_END
public:
    std::string Type() const;
    void SpawnConstructPopup();         // opens a popup with everything about the building
    void OnInstantCurrentBuildClick();  // finishes the work that blocks the queue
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
