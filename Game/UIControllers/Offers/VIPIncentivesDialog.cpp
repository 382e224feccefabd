#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/VIPIncentivesController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

static VIPIncentivesController* FindRanks() {
    return MainInBase<VIPIncentivesController>(BaseNames::TAG_VIP_INCENTIVES);
}

// Shows the player's rank as a regular customer, and what each rank brings. It can open in front of the coin store or
// on its own.
class VIPIncentivesDialogController : public DialogController {
    DESCRIBED(VIPIncentivesDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<ScrollView>, m_Ranks);
    METHOD(OnAddVIPPointsButtonPress);
    DESCRIBED_END
public:
    static bool CanOpen(VIPIncentivesInitData& /*record*/) { return FindRanks() != nullptr; }
    void InitDialog(VIPIncentivesInitData& record) {
        VIPIncentivesController& ranks = *FindRanks();
        mIsNew = record.Reason == VIPIncentivesInitData::Why::NEW_RANK
            && ranks.Node().GetValueOrElse("current.rank", 0) > 0;
        ranks.Node().SetPlainText("title", ranks.Node().Process(mIsNew ? "[/s.vip_new]" : "[/s.vip_title]"));
        ranks.RequestList();
    }

    void OnAddVIPPointsButtonPress() {
        Close();
        OpenDialog<CoinStoreInitData>();
    }
protected:
    // Scrolls to the player's new rank, or to the next one that they can reach. This is repeated for a few frames,
    // until the rows have their places.
    void OnFrame() override {
        if (TimeManager::TimeFifthSecondPassed) ScrollToNewRank();
        const SceneObject* first = mFramesToPlace > 0 ? FindFirst() : nullptr;
        if (!first || !m_Ranks->GetPanel()) return;
        --mFramesToPlace;
        mPlaced = first->Get<ContextPathComponent>()->Path();
        const Panel& panel = *m_Ranks->GetPanel();
        const Rect row = MapRect(first->Get<Widget>()->LocalRect(), *first, panel.Object());
        m_Ranks->MoveRelative({0, panel.LocalRect().Max().y - row.Max().y});
        (void)m_Ranks->RestrictWithinBounds(ScrollView::Speed::INSTANT);
    }
private:
    // Scrolls to the right rank again after the server has sent a new list.
    void ScrollToNewRank() {
        const SceneObject* first = FindFirst();
        if (first && first->Get<ContextPathComponent>()->Path() != mPlaced) mFramesToPlace = FRAMES_TO_PLACE;
    }

    const SceneObject* FindFirst() const {
        for (const auto* row : m_Ranks->Object().GetAllInSubtree<ContextPathComponent>())
            if (Context::Root().GetValueOrElse(row->Path() + (mIsNew ? ".isOwn" : ".isNext"), 0) == 1)
                return &row->Object();
        return nullptr;
    }

    static constexpr int FRAMES_TO_PLACE = 3;
    bool mIsNew = false;
    std::string mPlaced;  // path of the row to which the list was last scrolled
    int mFramesToPlace = FRAMES_TO_PLACE;
};
DESCRIBE(VIPIncentivesDialogController)

static const RegisteredDialog RANK_DIALOGS[] = {
    {"VIPIncentives", 30, 1, "GameAssets/UI/Desktop/VIP/VIPIncentivesDialog.template",
        &RegisteredDialogs::Add<VIPIncentivesDialogController, VIPIncentivesInitData>},
};
static const RegisteredDialogs RANKS(RANK_DIALOGS);

}  // namespace qd
