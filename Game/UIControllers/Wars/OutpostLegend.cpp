#include "Game/UIControllers/Wars/OutpostLegend.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

class MiningOutpostLegendDialogController : public DialogController {
    DESCRIBED(MiningOutpostLegendDialogController, DialogController)
    DESCRIBED_END
public:
    void InitDialog(MiningOutpostLegendInitData&) {}
};
DESCRIBE(MiningOutpostLegendDialogController)

static const DialogRow LEGEND_DIALOGS[] = {
    {"AWMiningOutpostLegend", 35, 0, "GameAssets/UI/Shared/AllianceWars/AW_MiningOutpostLegend.template",
        &DialogList::Add<MiningOutpostLegendDialogController, MiningOutpostLegendInitData>},
};
static const DialogList LEGEND(LEGEND_DIALOGS);

}  // namespace qd
