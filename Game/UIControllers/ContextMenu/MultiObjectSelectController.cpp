// A list of objects that lie above each other on a map. A long press opens it. A tap on a row does the same as a tap on
// the object.
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/ObjectController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

class ObjectChoice : public ZelBehaviour {
    DESCRIBED(ObjectChoice, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<SimpleButton>, Button);
    METHOD(OnChosen);
    DESCRIBED_END
    void SetObject(ObjectController& object, std::string_view name, bool isForEscort);
    void OnChosen();
protected:
    void OnFrame() override;
private:
    WeakRef<ObjectController> mObject;
    bool mIsForEscort = false;
};

class MultiObjectSelectController : public DialogController {
    DESCRIBED(MultiObjectSelectController, DialogController)
    REQUIRED_FIELD(WeakRef<SceneObject>, Choices);
    FIELD(TemplateRef, Choice);
    DESCRIBED_END
public:
    void InitDialog(MultiObjectSelectInitData& record);
protected:
    void OnCreated() override;
    void OnLateFrame() override;
private:
    void ResponseOnViewType() { Close(); }

    Vector2 mPlace{};
};

void ObjectChoice::SetObject(ObjectController& object, std::string_view name, bool isForEscort) {
    mObject = &object;
    mIsForEscort = isForEscort;
    Button->PathComponent->SetPath(object.Path());
    Button->LabelComponent->SetText(name);
}

// The row of an object that has disappeared is disabled, but still takes taps, since they would otherwise reach the
// map.
void ObjectChoice::OnFrame() {
    Button->SetEnabled(mObject && !mObject->IsDisposed());
    Object().Get<HitArea>()->SetEnabled(true);
}

void ObjectChoice::OnChosen() {
    const Ref<ObjectController> object = mObject.Hold();
    if (auto* list = Object().GetInAncestors<MultiObjectSelectController>()) list->Close();
    if (!object || object->IsDisposed()) return;
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (mIsForEscort && fleets) fleets->SetHasPendingEscort(true);
    doors::Hud::SelectObject(object.Get());
    const ProxyFleet* own = fleets && !mIsForEscort ? fleets->GetFleetFromMetaId(object->Id()) : nullptr;
    if (own) fleets->SelectFleet(own->Id());  // the player's next orders are for this fleet
}

void MultiObjectSelectController::OnCreated() {
    DialogController::OnCreated();
    doors::Views::OnViewTypeChanged.Add<&MultiObjectSelectController::ResponseOnViewType>(this);
}

void MultiObjectSelectController::InitDialog(MultiObjectSelectInitData& record) {
    mPlace = record.Place;
    for (const auto& [object, name] : record.Objects)
        if (auto* choice = object ? AddChild(*Choices, *Choice.Get()).Get<ObjectChoice>() : nullptr)
            choice->SetObject(*object, name, record.IsForEscort);
}

void MultiObjectSelectController::OnLateFrame() {
    if (doors::Hud::IsContextMenuOpen()) return Close();  // the player has selected another object
    // `HALF` is half the size of the list. `TABS` is the room for the tabs of the fleets at the lower edge.
    constexpr Vector2 HALF{240, 170}, TABS{0, 100};
    WidgetHelper::AttachToWorldPosition(&Object(), mPlace);
    const Vector2 most = max(InterfaceRoot::Main().Size() / 2.f - HALF, Vector2(0));
    Object().SetLocalPosition({clamp(Vector2(Object().LocalPosition()), TABS - most, most), 0});
}

static const RegisteredDialog CHOICE_DIALOGS[] = {
    {"MultiObjectSelect", 160, 10, "UIAssets/ContextMenu/MultiObjectSelect.template",
        &RegisteredDialogs::Add<MultiObjectSelectController, MultiObjectSelectInitData>},
};
static const RegisteredDialogs CHOICES(CHOICE_DIALOGS);

DESCRIBE(ObjectChoice)
DESCRIBE(MultiObjectSelectController)

}  // namespace qd
