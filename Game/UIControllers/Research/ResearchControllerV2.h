#pragma once
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/UIControllers/Common/CheckBox.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Platform/Widgets/TextureWidget.h"

namespace qd {

// Shows the researches of a laboratory in groups, and the laboratory's present work. Each research has a card, whose
// values are in the data tree below "dialog.research".
class ResearchControllerV2 : public DialogController {
    DESCRIBED(ResearchControllerV2, DialogController)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_TabManager);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_CardTable);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<CheckBox>, m_ShowAvailSwitch);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Process);
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Backdrop);
    FIELD(std::vector<std::string>, m_LabTabs);
    METHOD(Filter);
    METHOD(OnAccelCurResearchClicked);
    METHOD(OnCancelCurResearchClicked);
    DESCRIBED_END
    // if the player has no such laboratory, returns false and shows where to build one
    static bool CanOpen(ResearchDialogInitData& record);
    void InitDialog(ResearchDialogInitData& record);
    // false if the dialog shows another laboratory, or is behind another dialog
    bool GoTo(ResearchDialogInitData& record);

    void Filter();  // lists the researches of the open tab
    void OnAccelCurResearchClicked();
    void OnCancelCurResearchClicked();
protected:
    void OnFrame() override;
private:
    struct Card {
        std::string Id, Tab;
    };
    void AddCards(ModuleController& lab);
    std::vector<std::string> UsedTabs() const;
    // the cards of the open tab; `chosen` is included even if the filter would hide it
    std::vector<std::string> Listed(std::string_view chosen = {}) const;
    void List(const std::vector<std::string>& cards);
    void Refresh();
    void ShowTime();
    bool UpdateCards();  // returns true if the state of at least one card has changed
    void ResponseOnChosen(const Value& item, std::string_view path);
    // null if the laboratory no longer exists, for example because its construction was cancelled
    Ref<ModuleController> Lab() const { return mLab && !mLab->IsDisposed() ? mLab.Hold() : nullptr; }
    WeakRef<ModuleController> mLab;
    std::vector<Card> mCards;  // in the order of the definitions
    std::string mRunning;
};

}  // namespace qd
