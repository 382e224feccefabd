#include "Game/UIControllers/Events/EscalationDisplay.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaEscalationController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

struct MetaEscalationHUDInitData : DialogInitProperties {
    explicit MetaEscalationHUDInitData(MetaEscalationController& controller) : Controller(&controller) {}

    bool TemplateReadyShouldContinueLoad() override {
        return Controller && doors::Views::CurrentMapId() == Controller->MapId();
    }

    const WeakRef<MetaEscalationController> Controller;
};

class MetaEscalationHUDDialogController : public DialogController {
    DESCRIBED(MetaEscalationHUDDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_RootContextPath);
    // leads to the event's sector in the data tree, and shows how long this sector stays open
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Sector);
    DESCRIBED_END
public:
    void InitDialog(MetaEscalationHUDInitData& record) {
        const Ref<MetaEscalationController> escalation = record.Controller.Hold();
        m_RootContextPath->SetPath(escalation->Path());
        const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
        if (const EventSector* sector = sectors ? sectors->Find(escalation->MapId()) : nullptr)
            m_Sector->SetPath(sector->Path());
        escalation->OnDisposed.Add<&MetaEscalationHUDDialogController::Close>(this);
        escalation->OnPhaseChanged.Add<&MetaEscalationHUDDialogController::OnPhaseChanged>(this);
        escalation->OnPhaseCompleted.Add<&MetaEscalationHUDDialogController::OnPhaseCompleted>(this);
        doors::Views::OnViewTypeChanged.Add<&MetaEscalationHUDDialogController::Close>(this);
    }
private:
    using Phase = MetaEscalationUtils::Phase;

    void OnPhaseChanged(Phase, Phase now) {
        static constexpr std::string_view BANKS[] = {"uiRageIdle", "uiRageTrigger", "uiRageRage", "uiRageBoss"};
        AudioEngine::PlayBank(BANKS[static_cast<size_t>(now)]);
    }

    void OnPhaseCompleted(Phase phase, MetaEscalationController::PhaseCompleteType result) {
        using enum MetaEscalationController::PhaseCompleteType;
        if (result == Fail) AudioEngine::PlayBank("uiRageFail");
        else if (result == Success && phase == Phase::Boss) AudioEngine::PlayBank("uiRageComplete");
    }
};
DESCRIBE(MetaEscalationHUDDialogController)

// Marks the end of a wave on the progress bar, which is its parent.
class MetaEscalationBarSegment : public ContextBindComponent {
    DESCRIBED(MetaEscalationBarSegment, ContextBindComponent)
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return "[rageEnd][totalRage]"; }

    void UpdateValue(Context& wave) override {
        const SceneObject* bar = Object().Parent();
        const auto* widget = bar ? bar->Get<Widget>() : nullptr;
        const int end = wave.GetValueOrElse("rageEnd", 0), total = wave.GetValueOrElse("totalRage", 0);
        if (!widget || end == 0 || total == 0) return;
        const float share = std::clamp(static_cast<float>(end) / static_cast<float>(total), 0.f, 1.f);
        Object().SetLocalPosition({(share - 0.5f) * static_cast<float>(widget->Width()), 0, 0});
    }
};
DESCRIBE(MetaEscalationBarSegment)

EscalationDisplay::EscalationDisplay() {
    doors::Views::OnViewSwitchComplete.Add<&EscalationDisplay::ResponseOnView>(this);
    doors::RootView::OnBaseChanged.Add<&EscalationDisplay::ResponseOnBase>(this);
}

// The panel was closed if the sector was about to close. If the sector stays open after all, the panel is opened again.
void EscalationDisplay::ResponseOnBase() {
    if (!UIManager::Inst().DialogPackageWithTagExists("MetaEscalationHUD")) ResponseOnView();
}

void EscalationDisplay::ResponseOnView() {
    const IShownMap* shown = doors::Maps::Shown();
    if (!shown) return;
    MetaController& map = shown->ShownController();
    map.OnMetaEscalationReady.Add<&EscalationDisplay::Show>(this);
    for (const auto& escalation : map.FindAllObjectsOf<MetaEscalationController>())
        if (escalation->IsReady()) Show(*escalation);
}

void EscalationDisplay::Show(MetaEscalationController& escalation) {
    const int mapId = escalation.MapId();
    const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
    // There is room for one panel only, and the one about the end of the sector is more important.
    if (doors::Views::CurrentMapId() != mapId || (sectors && sectors->IsSectorInMaintenance(mapId))) return;
    UIManager::Inst().CloseDialogWithTag("BaseEncounterHUD");
    UIManager::Inst().QueueDialog(New<MetaEscalationHUDInitData>(escalation));
}

static const RegisteredDialog ESCALATION_DIALOGS[] = {
    {"MetaEscalationHUD", 90, 0, "UIAssets/UI/HUD/MetaEscalationHUD.template",
        &RegisteredDialogs::Add<MetaEscalationHUDDialogController, MetaEscalationHUDInitData>},
};
static const RegisteredDialogs ESCALATION_LIST(ESCALATION_DIALOGS);

}  // namespace qd
