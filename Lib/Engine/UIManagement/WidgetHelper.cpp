#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

static constexpr Logger widgetLog{"WidgetHelper"};

static const Camera* InterfaceCamera() {
    return InterfaceRoot::All().empty() ? nullptr : InterfaceRoot::All().front()->GetCamera();
}

static Vector3 Convert(const Camera* from, const Camera* to, const Vector3& position) {
    return from && to ? to->ViewportToWorld(from->WorldToViewport(position)) : Vector3();
}

Vector3 WidgetHelper::WidgetToWorldPosition(const Vector3& position) {
    return Convert(InterfaceCamera(), Camera::Main(), position);
}

Vector3 WidgetHelper::WorldToWidgetPosition(const Vector3& position) {
    return Convert(Camera::Main(), InterfaceCamera(), position);
}

Vector3 WidgetHelper::WorldToScreenSpace(const Vector3& position) {
    return Camera::Main() ? Camera::Main()->WorldToScreen(position) : Vector3();
}

Vector3 WidgetHelper::WidgetScreenSpaceToWorld(const Vector3& position) {
    return InterfaceCamera() ? InterfaceCamera()->ScreenToWorld(position) : Vector3();
}

void WidgetHelper::AttachToWorldPosition(SceneObject* object, const Vector2& entityPosition) {
    const ISceneView* view = ISceneView::Current();
    if (!view)
        return widgetLog.Warn(
            "AttachToWorldPosition: CurrentView is null, cannot attach object: ", object ? object->Name() : "");
    if (!object) return widgetLog.Warn("AttachToWorldPosition: Cannot attach null object: ");
    if (!Camera::Main()) return widgetLog.Error("AttachToWorldPosition: Main camera is null, cannot attach object");
    if (!InterfaceCamera()) return widgetLog.Error("AttachToWorldPosition: UI Camera is null, cannot attach object");
    object->SetPosition({Vector2(WidgetScreenSpaceToWorld({*view->OnScreen(entityPosition), 0})), 0});
}

SceneObject* WidgetHelper::AddDialog(const Template* content) {
    SceneObject* root = UIManager::Inst().UIRoot();
    DebugUtils::Assert(content, "AddDialog: obj is null");
    return content && root ? &AddChild(*root, *content) : nullptr;
}

}  // namespace qd
