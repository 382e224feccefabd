#pragma once
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/UIControllers/Common/CheckBox.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Platform/Widgets/TextureWidget.h"

namespace qd {

// What a laboratory can research, in groups, and what it is busy with. Each research has a card in the data tree, below
// "dialog.research", with its state.
class ResearchControllerV2 : public DialogController {
    DESCRIBED(ResearchControllerV2, DialogController)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_TabManager);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_CardTable);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<CheckBox>, m_ShowAvailSwitch);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Process);  // what the lab is busy with
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Backdrop);        // shows the laboratory itself
    FIELD(std::vector<std::string>, m_LabTabs);                // all tabs, in their order
    METHOD(Filter);
    METHOD(OnAccelCurResearchClicked);
    METHOD(OnCancelCurResearchClicked);
    DESCRIBED_END
    static bool CanOpen(ResearchDialogInitData& record);  // without its laboratory, leads to where that is built
    void InitDialog(ResearchDialogInitData& record);
    bool GoTo(ResearchDialogInitData& record);  // false: it isn't that lab's dialog, or another one hides it

    void Filter();  // lists the research of the open tab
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
    std::vector<std::string> Listed(std::string_view chosen = {}) const;  // cards of the open tab, and the chosen one
    void List(const std::vector<std::string>& cards);
    void Refresh();
    void ShowTime();     // on the card of the research that is going on
    bool UpdateCards();  // true if the state of any card has changed
    void ResponseOnChosen(const Value& item, std::string_view path);
    // Null once the laboratory is gone, such as when its construction was stopped.
    Ref<ModuleController> Lab() const { return mLab && !mLab->IsDisposed() ? mLab.Hold() : nullptr; }
    WeakRef<ModuleController> mLab;
    std::vector<Card> mCards;  // in the order of the definitions
    std::string mRunning;
};

}  // namespace qd
