#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Overlay.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Scene/World.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Atlas.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

DESCRIBE(InterfaceRoot)

// This must be fast, since `Follower` calls it for many objects in each frame. There are only a few roots, so comparing
// them with each ancestor is faster than `GetInAncestors`.
InterfaceRoot* InterfaceRoot::Of(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->Parent())
        for (InterfaceRoot* root : sRunning)
            if (&root->Object() == above) return root;
    return object.GetInAncestors<InterfaceRoot>();  // the loop above only finds roots that are enabled
}

InterfaceRoot& InterfaceRoot::Open() {
    const Template* content = Template::Find("UIAssets/UIRoot");
    SceneObject& object = content ? content->Instantiate() : *New<SceneObject>("UI Root");
    object.SetName("UI Root");
    return object.GetOrAdd<InterfaceRoot>();
}

void InterfaceRoot::OnCreated() {
    if (!sMain) sMain = this;
    Object().GetOrAdd<Panel>();  // this panel draws all widgets that aren't in another panel
    if (!m_Camera) m_Camera = Object().GetInSubtree<qd::Camera>();
    if (!m_Camera) {
        qd::Camera& camera = New<SceneObject>("Camera", &Object())->Add<qd::Camera>();
        camera.SetDepth(100);
        camera.SetNearAndFar(-2000, 2000);
        camera.SetClearing(Clearing::DEPTH);
        camera.SetLayers({0});
        m_Camera = &camera;
    }
    FollowScreen();
}

bool InterfaceRoot::UpdatePictures() {
    // a copy, since the root's list may change during the loop; static, so that its memory is used again
    static std::vector<Panel*> panels;
    Atlas::BeginFrame();
    for (InterfaceRoot* root : sRunning) {
        panels = root->Panels();
        for (Panel* panel : panels) panel->UpdatePicture(*root);
    }
    static std::tuple<uint32_t, int, int> before;
    const std::tuple now(sPanelChanges, Panel::CountUpdates(), Panel::CountFadings());
    return std::exchange(before, now) == now;
}

void InterfaceRoot::OnEnabled() {
    sRunning.push_back(this);
    World::Current().During(FramePhase::INPUT).Add<&InterfaceRoot::FollowScreen>(this);
    World::Current().During(FramePhase::LATE_FRAME).Add<&InterfaceRoot::LayOut>(this);
    World::Current().During(FramePhase::DESTRUCTION).Add<&InterfaceRoot::LayOutNew>(this);
    m_Camera->OnAfterDraw.Add<&InterfaceRoot::Draw>(this);
    IsOverlayStill.SetFunction<&InterfaceRoot::UpdatePictures>();
}

void InterfaceRoot::OnDisabled() {
    std::erase(sRunning, this);
    if (sRunning.empty()) IsOverlayStill.Clear();
    World::Current().During(FramePhase::INPUT).Remove<&InterfaceRoot::FollowScreen>(this);
    World::Current().During(FramePhase::LATE_FRAME).Remove<&InterfaceRoot::LayOut>(this);
    World::Current().During(FramePhase::DESTRUCTION).Remove<&InterfaceRoot::LayOutNew>(this);
    if (m_Camera) m_Camera->OnAfterDraw.Remove<&InterfaceRoot::Draw>(this);
}

void InterfaceRoot::LayOut() { Follower::UpdateAll(); }

// Finishes the layout of objects that were created in this frame, after their `OnFirstFrame`.
void InterfaceRoot::LayOutNew() {
    LayoutTable::FindChanged();
    if (LayoutTable::AreWaiting()) Follower::UpdateAll();
}

void InterfaceRoot::FollowScreen() {
    const int width = Screen::Width() ? Screen::Width() : WIDTH, height = Screen::Height() ? Screen::Height() : HEIGHT;
    if (width == mScreenWidth && height == mScreenHeight) return;
    mScreenWidth = width;
    mScreenHeight = height;
    mAspect = static_cast<float>(width) / static_cast<float>(height);
    mHeight = std::max(static_cast<float>(HEIGHT), WIDTH / mAspect);
    mUnitsPerPixel = mHeight / static_cast<float>(height);
    m_Camera->SetSize(mHeight / 2);
    Atlas::SetPixelsPerUnit(1 / mUnitsPerPixel);
    for (Panel* panel : Panels())
        for (Widget* widget : panel->Widgets()) widget->ScaleChanged();
    if (IsRunning()) OnScreenResized.Raise();
}

const std::vector<Panel*>& InterfaceRoot::Panels() {
    if (std::exchange(mPanelChangesSeen, sPanelChanges) == sPanelChanges) return mPanels;
    mPanels.clear();
    std::ranges::copy_if(
        sPanels, std::back_inserter(mPanels), [this](const Panel* panel) { return Of(panel->Object()) == this; });
    std::ranges::stable_sort(mPanels, [](const Panel* a, const Panel* b) { return b->IsInFrontOf(*a); });
    return mPanels;
}

void InterfaceRoot::Draw() {
    static std::vector<DrawItem> items;  // static, so that its memory is used again
    items.clear();
    for (Panel* panel : Panels()) panel->AddTo(items);
    mDrawCache.Draw(items);
}

}  // namespace qd
