#include "Game/UIControllers/Events/AttackTimer.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// One panel for all events in which fleets attack the base. It shows an event whose fleets are on their way. If there
// is none, it shows an event whose fleets the player can call.
class NPCAttackBaseEventTimer : public DialogController {
    DESCRIBED(NPCAttackBaseEventTimer, DialogController)
    METHOD(OnStartAttackButtonPressed);
    DESCRIBED_END
public:
    void InitDialog(AttackTimerInitData&) {
        doors::RootView::OnBaseChanged.Add<&NPCAttackBaseEventTimer::Follow>(this);
        Follow();
    }
    bool GoTo(AttackTimerInitData&) { return true; }

    void OnStartAttackButtonPressed() {
        if (mEvent) mEvent->StartAttack();
    }
private:
    static int RankOf(const NPCAttackPlayerBaseEventController& event) {
        const auto number = [&](const char* key) { return event.Node().GetValueOrElse(key, 0); };
        if (number("attackStarted") == 1) return 2;
        return number("rage") >= number("reqRage") ? 1 : 0;
    }

    void Follow() {
        Ref<NPCAttackPlayerBaseEventController> next;
        for (const auto& event : AllInBase<NPCAttackPlayerBaseEventController>())
            if (!event->IsDisposed() && event->IsEventInRunningState() && (!next || RankOf(*event) > RankOf(*next)))
                next = event;
        if (!next) return Close();
        if (next.Get() == mEvent.Get()) return;
        mEvent = next.Get();
        Object().Get<ContextPathComponent>()->SetPath(next->Path());
    }

    WeakRef<NPCAttackPlayerBaseEventController> mEvent;
};
DESCRIBE(NPCAttackBaseEventTimer)

static const RegisteredDialog ATTACK_DIALOGS[] = {
    {"EventNPCAttackBaseHUD", 90, 100, "UIAssets/UI/HUD/EventNPCAttackBaseHUD.template",
        &RegisteredDialogs::Add<NPCAttackBaseEventTimer, AttackTimerInitData>},
};
static const RegisteredDialogs ATTACKS(ATTACK_DIALOGS);

}  // namespace qd
