#include "Game/UIControllers/Events/EventInfoPopup.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

class EventInfoPopupDialog : public DialogController {
    DESCRIBED(EventInfoPopupDialog, DialogController)
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Waiting);
    DESCRIBED_END
public:
    void InitDialog(EventInfoInitData& record) {
        const Ref<TimedEncounter> event = FindInBase<TimedEncounter>(record.EventId);
        if (!event) return Close();
        event->OnDisposed.Add<&EventInfoPopupDialog::Close>(this);
        Object().Get<ContextPathComponent>()->SetPath(event->Path());
        if (auto* hunt = dynamic_cast<DestroyCargoEventController*>(event.Get())) {
            hunt->OnPrizesLoaded.Add<&WaitForAnswer::Finish>(m_Waiting.Get());
            m_Waiting->Ask(Call::Make<&DestroyCargoEventController::RequestPrizes>(hunt));
        }
    }
};
DESCRIBE(EventInfoPopupDialog)

static const RegisteredDialog INFO_DIALOGS[] = {
    {"EventInfoPopup", 40, 0, "UIAssets/UI/Popups/EventInfoPopup.template",
        &RegisteredDialogs::Add<EventInfoPopupDialog, EventInfoInitData>},
};
static const RegisteredDialogs INFO(INFO_DIALOGS);

}  // namespace qd
