#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/VIPIncentivesController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static VIPIncentivesController* FindRanks() {
    const Ref<BaseController> base = doors::RootView::Base();
    return base ? base->GetMainBaseObject<VIPIncentivesController>(BaseNames::TAG_VIP_INCENTIVES) : nullptr;
}

// In front of the coin store, or alone.
class VIPIncentivesDialogController : public DialogController {
    DESCRIBED(VIPIncentivesDialogController, DialogController)
    METHOD(OnAddVIPPointsButtonPress);
    DESCRIBED_END
public:
    static bool CanOpen(VIPIncentivesInitData& /*record*/) { return FindRanks() != nullptr; }
    void InitDialog(VIPIncentivesInitData& record) {
        VIPIncentivesController& ranks = *FindRanks();
        const bool isNew = record.Reason == VIPIncentivesInitData::Why::NEW_RANK
            && ranks.Node().GetValueOrElse("current.rank", 0) > 0;
        ranks.Node().SetPlainText("title", ranks.Node().Process(isNew ? "[/s.vip_new]" : "[/s.vip_title]"));
        ranks.RequestList();
    }

    void OnAddVIPPointsButtonPress() {
        Close();
        OpenDialog<CoinStoreInitData>();
    }
};
DESCRIBE(VIPIncentivesDialogController)

static const DialogRow RANK_DIALOGS[] = {
    {"VIPIncentives", 30, 1, "GameAssets/UI/Desktop/VIP/VIPIncentivesDialog.template",
        &DialogList::Add<VIPIncentivesDialogController, VIPIncentivesInitData>},
};
static const DialogList RANKS(RANK_DIALOGS);

}  // namespace qd
