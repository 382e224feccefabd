#include "Game/UIControllers/Events/EventFaction.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Shows a card for each side of an event, so that the player can choose one. If the server refuses the choice, the
// player can choose again.
class EventChooseFactionDialogController : public DialogController {
    DESCRIBED(EventChooseFactionDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Factions);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Waiting);
    METHOD(BackButtonClose);
    DESCRIBED_END
public:
    static Ref<DestroyCargoEventController> Find(std::string_view eventId) {
        return FindInBase<DestroyCargoEventController>(eventId);
    }

    static bool CanOpen(EventFactionInitData& record) {
        const Ref<DestroyCargoEventController> event = Find(record.EventId);
        return event && event->NeedsSelectFaction();
    }

    void InitDialog(EventFactionInitData& record) {
        const Ref<DestroyCargoEventController> event = Find(record.EventId);
        if (!event) return Close();
        mEvent = event.Get();
        event->OnDisposed.Add<&EventChooseFactionDialogController::Close>(this);
        event->OnFactionSelected.Add<&EventChooseFactionDialogController::Close>(this);
        Object().Get<ContextPathComponent>()->SetPath(event->Path());
        const std::string factions = event->Node().GetValueOrElse("factions.data", "");
        std::vector<std::string> paths;
        for (const std::string_view id : Split(factions, ';')) {
            const std::string path = "eventfactions." + std::string(id);
            if (!id.empty() && Context::Root().Exists(path)) paths.push_back("/" + path);
            else log.Remote("ERROR.EventChooseFactionDialog.Init", "Failed finding faction data for event: ", id);
        }
        if (paths.empty()) return Close();
        m_Factions->OnItemSelected.Add<&EventChooseFactionDialogController::OnSelectFaction>(this);
        m_Factions->ShowItems(paths);
    }

    // Also closes the event's dialog, which can't be used before the player has chosen a side.
    void BackButtonClose() override {
        UIManager::Inst().CloseDialogWithInitData<EventInitData>();
        Close();
    }
private:
    static constexpr Logger log = Log::GetLoggerForClass<EventChooseFactionDialogController>();

    void OnSelectFaction(const Value&, std::string_view path) {
        const std::string id(path.substr(path.rfind('.') + 1));
        m_Waiting->Ask(Call::Make<&EventChooseFactionDialogController::Join>(this, id));
    }

    void Join(const std::string& id) {
        const Ref<DestroyCargoEventController> event = mEvent.Hold();
        if (event)
            (void)PendingOrder::Send(
                fmt::format("[/{}.faction]", event->FullContextStr()), [&] { event->SelectFactionID(id); },
                Call::Make<&WaitForAnswer::Finish>(m_Waiting.Get()));
    }

    WeakRef<DestroyCargoEventController> mEvent;
};
DESCRIBE(EventChooseFactionDialogController)

static const RegisteredDialog FACTION_DIALOGS[] = {
    {"EventSelectFaction", 50, 0, "UIAssets/UI/Popups/EventChooseFaction.template",
        &RegisteredDialogs::Add<EventChooseFactionDialogController, EventFactionInitData>},
};
static const RegisteredDialogs FACTIONS(FACTION_DIALOGS);

}  // namespace qd
