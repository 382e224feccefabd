#include "Lib/Engine/Components/Layout/LayoutParts.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/WebService.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Depths.h"

namespace qd {

DESCRIBE(UIWidgetDivider)
DESCRIBE(RowContextObjectsComponent)
DESCRIBE(GenericUIPoolComponent)
DESCRIBE(DelayedEnable)
DESCRIBE(SpawnExternalUrlComponent)
DESCRIBE(BackgroundSequentialPreloaderComponent)

void UIWidgetDivider::OnFirstFrame() {
    if (auto* widget = Object().Get<Widget>()) widget->OnDimensionsChanged.Add<&UIWidgetDivider::Reposition>(this);
    Reposition();
}
void UIWidgetDivider::Reposition() {
    const auto* container = Object().Get<Widget>();
    std::vector<Widget*> active;
    int count = 0;
    for (const Ref<SceneObject>& child : Object().Children()) {
        auto* widget = child->Get<Widget>();
        if (!widget) continue;
        ++count;
        if (child->IsActive()) active.push_back(widget);
    }
    if (!container || count == 0) return;
    const bool isHorizontal = direction == Direction::Horizontal;
    const int slots = maxWidgets > 0 && maxWidgets <= count ? maxWidgets : count;
    const int size = ((isHorizontal ? container->Width() : container->Height()) - padding * (slots - 1)) / slots;
    const int shown = static_cast<int>(active.size());
    const float half = static_cast<float>(size * shown + padding * (shown - 1)) / 2;
    for (int i = 0; i < shown; ++i) {
        Widget& widget = *active[static_cast<size_t>(i)];
        if (isHorizontal) widget.SetWidth(size);
        else widget.SetHeight(size);
        Vector3 place = widget.Object().LocalPosition();
        const float from = static_cast<float>((size + padding) * i) - half;
        const Rect rect = widget.LocalRect();
        if (isHorizontal) place.x = from - rect.x;      // wherever its own place within itself is
        else place.y = from - rect.y;
        widget.Object().SetLocalPosition(place);
    }
}

void RowContextObjectsComponent::Init(const std::vector<std::string>& objectIds) {
    if (const Template* row = m_ObjectTemplate.Get())
        for (const std::string& id : objectIds) AddRow(*row, "/objects." + id);
    Reposition();
}

SceneObject* GenericUIPoolComponent::GetItem(SceneObject& parent) {
    std::erase_if(mObjectPool, [](const WeakRef<SceneObject>& item) { return !item; });
    if (mObjectPool.empty()) return m_ItemTemplate.Get() ? &AddChild(parent, *m_ItemTemplate.Get()) : nullptr;
    SceneObject* item = mObjectPool.back().Get();
    mObjectPool.pop_back();
    item->SetParent(&parent, Keep::LOCAL_PLACE);
    item->SetLocalPosition(Vector3(0));
    item->SetLocalScale(Vector3(1));
    item->SetLocalRotation(Quaternion(1, 0, 0, 0));
    item->SetActive(true);
    return item;
}
void GenericUIPoolComponent::ReturnToPool(SceneObject& item) {
    if (m_PoolRoot) item.SetParent(m_PoolRoot.Get(), Keep::LOCAL_PLACE);
    item.SetActive(false);
    mObjectPool.push_back(&item);
}

void DelayedEnable::SetAllActive(bool active) {
    for (const WeakRef<SceneObject>& object : std::vector(Objects))
        if (object) object->SetActive(active);
}
void DelayedEnable::OnFirstFrame() { SetAllActive(NumFrames < 0); }
void DelayedEnable::OnFrame() {
    if (NumFrames-- > 0) return;
    SetAllActive(true);
    Destroy();
}

void SpawnExternalUrlComponent::OnClick() {
    if (!m_URL.empty()) WebService::SpawnExternalUrl(m_URL);
}

void BackgroundSequentialPreloaderComponent::OnEnabled() {
    if (!mIsLoading) LoadNext();
}
void BackgroundSequentialPreloaderComponent::LoadNext() {
    if (IsDisposed()) return;
    if (m_NextIndex >= m_PreloadList.size()) {
        log.Info("Background preload completed. Deleting component.");
        return Destroy();
    }
    mIsLoading = true;
    const std::string url = m_PreloadList[m_NextIndex++];
    log.Info("Requesting background preload of asset: ", url);
    DataManager::Inst().Load(url, DataManager::LoadedCall::Make<&BackgroundSequentialPreloaderComponent::OnLoaded>(this, url),
        DataManager::ErrorCall::Make<&BackgroundSequentialPreloaderComponent::OnFailed>(this));
}
void BackgroundSequentialPreloaderComponent::OnLoaded(Ref<ZelObject>, const std::string& url) {
    log.Info("Background preload completed: ", url);
    LoadNext();
}
void BackgroundSequentialPreloaderComponent::OnFailed(std::string_view) { LoadNext(); }

}  // namespace qd
