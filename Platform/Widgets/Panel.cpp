#include "Platform/Widgets/Panel.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/GlyphTextures.h"
#include "Platform/Graphics/Painter.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/InterfaceWriter.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

DESCRIBE(Panel)

Panel::Panel() : mDrawData(std::make_unique<PanelDrawData>()) {}

Panel::~Panel() = default;

// ---- Clipping ----

void Panel::TellChange() {
    MarkChanged();
    OnChanged.Raise();
}

void Panel::SetClipping(bool value) {
    if (std::exchange(m_IsClipping, value) != value) TellChange();
}

void Panel::SetClipRegion(const Vector2& center, const Vector2& size) {
    if (m_ClipCenter == center && m_ClipSize == size) return;
    m_ClipCenter = center;
    const bool isResized = std::exchange(m_ClipSize, size) != size;
    TellChange();
    if (isResized) RaiseResized();
}

void Panel::SetClipOffset(const Vector2& value) {
    if (std::exchange(m_ClipOffset, value) != value) TellChange();
}

void Panel::SetFade(float value) {
    if (std::exchange(mFade, value) != value) TellChange();
}

std::pair<float, float> Panel::WorldFade() const {
    for (const InterfaceElement* element = this; element; element = element->ParentElement())
        if (const Panel* panel = element->AsPanel(); panel && panel->mFade > 0) {
            const Rect place = panel->WorldRect();
            return {place.Max().y, panel->mFade * place.height / std::max(panel->LocalRect().height, 1.0f)};
        }
    return {};
}

Vector2 Panel::ViewSize() const {
    if (m_IsClipping) return m_ClipSize;
    const InterfaceRoot* root = InterfaceRoot::Of(Object());
    return root ? root->Size() : m_ClipSize;
}

Rect Panel::LocalRect() const {
    const Vector2 size = ViewSize(), center = m_ClipCenter + m_ClipOffset;
    return Rect::Between(center - size * 0.5f, center + size * 0.5f);
}

void Panel::SetLocalRect(const Rect& rect) { SetClipRegion(rect.Center() - m_ClipOffset, rect.Size()); }

Vector2 Panel::ConstrainOffset(const Vector2& min, const Vector2& max) const {
    const Rect region = LocalRect();
    Vector2 offset(0);
    for (int axis = 0; axis < 2; ++axis) {
        const float from = region.Min()[axis], to = region.Max()[axis];
        // If the content is larger than the region, it must fill the region.
        const bool hasRoom = max[axis] - min[axis] <= to - from;
        const float atStart = from - min[axis], atEnd = to - max[axis];
        offset[axis] = std::clamp(0.0f, hasRoom ? atStart : atEnd, hasRoom ? atEnd : atStart);
    }
    return offset;
}

std::optional<Rect> Panel::WorldClip() const {
    std::optional<Rect> clip;
    for (const InterfaceElement* element = this; element; element = element->ParentElement()) {
        const Panel* panel = element->AsPanel();
        if (!panel || !panel->m_IsClipping) continue;
        const Rect rect = panel->WorldRect();
        clip = clip ? clip->Intersection(rect) : rect;
    }
    return clip;
}

bool Panel::IsVisible(const Vector3& world) const {
    const std::optional<Rect> clip = WorldClip();
    return !clip || clip->Contains(Vector2(world));
}

// ---- Drawing ----

bool Panel::HasWidgetMoved() const {
    return std::ranges::any_of(mWidgets, [](const Widget* widget) {
        return widget->mMovesDrawn != widget->Object().MoveCount() || widget->mAlphaDrawn != widget->FinalAlpha();
    });
}

void Panel::UpdatePicture(const InterfaceRoot& root) {
    const std::optional<Rect> clip = WorldClip();
    const uint32_t glyphs = GlyphPages::Shared()->Generation(), atlas = Atlas::CountResets();
    // This panel shows a picture that it has taken over from another panel. It has no widgets from which it could draw
    // the picture again.
    if (mHasTaken) {
        if (mGlyphsDrawn != glyphs || mAtlasDrawn != atlas) mDrawData->Clear();
        return;
    }
    const uint32_t arrivals = Atlas::CountFinished();
    const bool hasArrived = std::exchange(mArrivalsDrawn, arrivals) != arrivals && mDrawData->Waits;
    const std::pair<float, float> fade = WorldFade();
    if (!mIsChanged && !hasArrived && clip == mClipDrawn && fade == mFadeDrawn && mGlyphsDrawn == glyphs
        && mAtlasDrawn == atlas && !HasWidgetMoved())
        return;
    mIsChanged = false;  // reset before drawing, since a widget may change again while it is drawn
    mClipDrawn = clip;
    mFadeDrawn = fade;
    mGlyphsDrawn = glyphs;
    mAtlasDrawn = atlas;
    ++sUpdates;
    std::optional<Rect> shown = clip;
    if (const Motion::Look look = clip ? Motion::LookOf(Object()) : Motion::Look(); look.IsMoved)
        shown = Rect::Between(Vector2(TransformPoint(look.Place, Vector3(clip->Min(), 0))),
            Vector2(TransformPoint(look.Place, Vector3(clip->Max(), 0))));
    InterfaceWriter writer(*mDrawData, root, shown);
    writer.SetFade(fade.first, fade.second);
    for (Widget* widget : Widgets()) {
        widget->mMovesDrawn = widget->Object().MoveCount();
        widget->mAlphaDrawn = widget->FinalAlpha();
        if (widget->mAlphaDrawn <= 0 || (clip && !clip->Overlaps(widget->WorldRect()))) continue;
        writer.Begin(*widget);
        widget->Draw(writer);
    }
    mIsChanged |= writer.DrawsAgain();
}

void Panel::TakeOverDrawing(Panel& other) {
    std::swap(*mDrawData, *other.mDrawData);
    other.MarkChanged();
    mHasTaken = true;
    mGlyphsDrawn = other.mGlyphsDrawn;
    mAtlasDrawn = other.mAtlasDrawn;
}

void Panel::SetPictureAlpha(float value) {
    if (std::exchange(mPictureAlpha, value) != value) ++sFadings;
}

void Panel::AddTo(std::vector<DrawItem>& items) {
    static const Ref<Material> LOOK = New<Material>("Interface");
    static const Property GLYPHS = "_FontTex", TINT = "_Color";
    for (InterfaceDrawCall& run : mDrawData->Used()) {
        if (run.GlyphPage >= 0)
            if (const Ref<Texture> page = GlyphTextures::Page(run.GlyphPage); !(run.Values.GetTexture(GLYPHS) == page))
                run.Values.Set(GLYPHS, page);
        if (mHasTaken && !run.CustomMaterial) run.Values.Set(TINT, Vector4(1, 1, 1, mPictureAlpha));
        items.push_back({.DrawnMesh = mDrawData->Quads.Get(),
            .Part = run.Part,
            .DrawnMaterial = run.CustomMaterial ? run.CustomMaterial.Get() : LOOK.Get(),
            .Own = &run.Values});
    }
}

// ---- Order ----

void Panel::SetLayer(bool value) {
    if (std::exchange(m_IsLayer, value) != value) MarkReordered();
}

const Panel* Panel::LayerAround() const {
    for (const InterfaceElement* element = ParentElement(); element; element = element->ParentElement())
        if (const Panel* panel = element->AsPanel(); panel && panel->m_IsLayer) return panel;
    return nullptr;
}

// If the two panels are in different layers, their layers are compared, since a layer keeps its panels together.
bool Panel::IsInFrontOf(const Panel& other) const {
    const auto countAround = [](const Panel* panel) {
        int count = 0;
        while ((panel = panel->LayerAround())) ++count;
        return count;
    };
    const Panel *mine = this, *theirs = &other;
    const int mineIn = countAround(mine), theirsIn = countAround(theirs);
    for (int i = theirsIn; i < mineIn; ++i) {
        const Panel* layer = mine->LayerAround();
        if (layer == theirs) return mine->IsDrawnAfter(*theirs);
        mine = layer;
    }
    for (int i = mineIn; i < theirsIn; ++i) {
        const Panel* layer = theirs->LayerAround();
        if (layer == mine) return mine->IsDrawnAfter(*theirs);
        theirs = layer;
    }
    const Panel *around = mine->LayerAround(), *aroundOther = theirs->LayerAround();
    for (; around != aroundOther; around = mine->LayerAround(), aroundOther = theirs->LayerAround()) {
        mine = around;
        theirs = aroundOther;
    }
    if (!around && mine->m_IsLayer != theirs->m_IsLayer) return !mine->m_IsLayer;
    return mine->IsDrawnAfter(*theirs);
}

const std::vector<Widget*>& Panel::Widgets() {
    if (!std::exchange(mAreWidgetsReordered, false)) return mWidgets;
    const size_t count = mWidgets.size();
    mWidgets.clear();
    Object().VisitSubtree(Inactive::SKIP, [&](SceneObject& object) {
        for (const Ref<Component>& component : object.Components())
            if (auto* widget = CastTo<Widget>(component.Get()); widget && widget->mPanel == this)
                mWidgets.push_back(widget);
        return mWidgets.size() == count;
    });
    std::ranges::stable_sort(mWidgets, {}, &Widget::Depth);
    return mWidgets;
}

void Panel::MarkReordered() { ++InterfaceRoot::sPanelChanges; }

void Panel::TellWidgetsInSubtree() {
    for (Widget* widget : Object().GetAllInSubtree<Widget>())
        if (widget->IsRunning()) widget->JoinPanel(widget->FindPanel());
}

void Panel::OnEnabled() {
    InterfaceElement::OnEnabled();
    InterfaceRoot::sPanels.push_back(this);
    MarkReordered();
    TellWidgetsInSubtree();
}

void Panel::OnDisabled() {
    InterfaceElement::OnDisabled();
    std::erase(InterfaceRoot::sPanels, this);
    mDrawData->Clear();  // releases its pictures, so that the atlas can remove them
    mIsChanged = true;
    MarkReordered();
    TellWidgetsInSubtree();
}

void Panel::OnPlaceInTreeChanged() {
    InterfaceElement::OnPlaceInTreeChanged();
    MarkReordered();
}

}  // namespace qd
