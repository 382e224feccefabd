#include "Game/UIControllers/Events/AttackTimer.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

class NPCAttackBaseEventTimer : public DialogController {
    DESCRIBED(NPCAttackBaseEventTimer, DialogController)
    METHOD(OnStartAttackButtonPressed);
    DESCRIBED_END
public:
    void InitDialog(AttackTimerInitData& record) {
        const Ref<BaseController> base = doors::RootView::Base();
        const auto event = base ? Ref(base->FindObj<NPCAttackPlayerBaseEventController>(record.EventId)) : nullptr;
        if (!event || !event->IsEventInRunningState()) return Close();
        mEvent = event.Get();
        event->OnDisposed.Add<&NPCAttackBaseEventTimer::Close>(this);
        base->OnEventCompleted.Add<&NPCAttackBaseEventTimer::ResponseOnCompleted>(this);
        Object().Get<ContextPathComponent>()->SetPath("/" + event->FullContextStr());
    }

    void OnStartAttackButtonPressed() {
        if (mEvent) mEvent->StartAttack();
    }
private:
    void ResponseOnCompleted(TimedEncounter& event, bool /*isHeard*/) {
        if (&event == mEvent.Get()) Close();
    }

    WeakRef<NPCAttackPlayerBaseEventController> mEvent;
};
DESCRIBE(NPCAttackBaseEventTimer)

static const DialogRow ATTACK_DIALOGS[] = {
    {"EventNPCAttackBaseHUD", 90, 100, "UIAssets/UI/HUD/EventNPCAttackBaseHUD.template",
        &DialogList::Add<NPCAttackBaseEventTimer, AttackTimerInitData>},
};
static const DialogList ATTACKS(ATTACK_DIALOGS);

}  // namespace qd
