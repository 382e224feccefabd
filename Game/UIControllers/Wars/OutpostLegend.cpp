#include "Game/UIControllers/Wars/OutpostLegend.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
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

static const RegisteredDialog LEGEND_DIALOGS[] = {
    {"AWMiningOutpostLegend", 35, 0, "GameAssets/UI/Shared/AllianceWars/AW_MiningOutpostLegend.template",
        &RegisteredDialogs::Add<MiningOutpostLegendDialogController, MiningOutpostLegendInitData>},
};
static const RegisteredDialogs LEGEND(LEGEND_DIALOGS);

}  // namespace qd
