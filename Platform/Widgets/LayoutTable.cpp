#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Label.h"
#include <numeric>

namespace qd {

DESCRIBE(LayoutTable)
DESCRIBE(Grid)

std::vector<WeakRef<LayoutTable>> LayoutTable::sWaiting;
std::vector<LayoutTable*> LayoutTable::sRunning;

// ---- When children are arranged ----

void LayoutTable::RepositionLater() {
    if (std::exchange(mIsWaiting, true)) return;
    sWaiting.emplace_back(this);
}

void LayoutTable::OnEnabled() {
    sRunning.push_back(this);
    if (mIsWaiting) sWaiting.emplace_back(this);  // `Reposition` was called while the table was disabled
}

void LayoutTable::OnDisabled() { std::erase(sRunning, this); }

size_t LayoutTable::ChildrenHash() const {
    size_t look = 0;
    const auto mix = [&](size_t value) { look = (look ^ value) * 0x9E3779B97F4A7C15 + (look >> 29); };
    for (const Ref<SceneObject>& child : Object().Children()) {
        if (!child->IsActive() || child->IsBeingDestroyed()) continue;
        const auto* element = child->Get<InterfaceElement>();
        const Vector2 size =
            (element && element->IsRunning() ? element->LocalRect() : ChildrenBounds(*child).value_or(Rect())).Size();
        mix(reinterpret_cast<size_t>(child.Get()));
        mix(static_cast<size_t>(ToLong(size.x)) << 32 | static_cast<size_t>(ToLong(size.y)));
    }
    return look;
}

void LayoutTable::FindChanged() {
    static uint32_t sSeen = 0;
    if (sSeen == InterfaceElement::Changes()) return;
    sSeen = InterfaceElement::Changes();
    for (LayoutTable* table : std::vector(sRunning))
        if (table->mArrangedHash && !table->mIsWaiting && table->mArrangedHash != table->ChildrenHash())
            table->RepositionLater();
}

static int HierarchyLevel(const WeakRef<LayoutTable>& table) {
    int height = 0;
    for (const SceneObject* object = &table->Object(); object; object = object->Parent()) ++height;
    return height;
}

bool LayoutTable::RunWaiting() {
    std::erase_if(sWaiting, [](const auto& table) { return !table; });
    if (sWaiting.empty()) return false;
    auto tables = std::exchange(sWaiting, {});
    // Inner tables come first, since the size of a row must be known before its list is arranged.
    std::ranges::stable_sort(tables, std::greater(), HierarchyLevel);
    for (const auto& table : tables)
        if (table && table->mIsWaiting && table->IsRunning()) table->Reposition();
    return true;
}

// ---- Where children are placed ----

std::vector<SceneObject*> LayoutTable::Children() const {
    std::vector<SceneObject*> children;
    for (const Ref<SceneObject>& child : Object().Children())
        if (child->IsActive() && !child->IsBeingDestroyed()) children.push_back(child.Get());
    if (m_Order == TableOrder::NAME)
        std::ranges::stable_sort(
            children, [](const SceneObject* a, const SceneObject* b) { return IsNameBefore(a->Name(), b->Name()); });
    return children;
}

void LayoutTable::Reposition() {
    mIsWaiting = false;
    const std::optional<Rect> before = ChildrenBounds(Object());
    Place(Children());
    mArrangedHash = ChildrenHash();
    // The table that contains this one may have used the old size, so it is arranged again.
    const SceneObject* parent = Object().Parent();
    auto* around = parent ? parent->GetInAncestors<LayoutTable>() : nullptr;
    if (around && around->mArrangedHash && ChildrenBounds(Object()) != before) around->RepositionLater();
}

void LayoutTable::Place(const std::vector<SceneObject*>& children) {
    const size_t columns = ColumnsFor(children.size());
    std::vector<Rect> bounds;
    std::vector<float> widths(columns), heights((children.size() + columns - 1) / columns);
    for (size_t i = 0; i < children.size(); ++i) {
        const Vector2 place(children[i]->LocalPosition());
        const auto* own = m_IgnoresOutside ? children[i]->Get<InterfaceElement>() : nullptr;
        if (own) Label::ProcessWaiting();
        bounds.push_back(own ? MapRect(own->LocalRect(), *children[i], Object())
                             : BoundsOf(*children[i], Object()).value_or(Rect::Between(place, place)));
        const Vector2 size = bounds[i].Size() + m_Padding * 2.0f;
        widths[i % columns] = std::max(widths[i % columns], size.x);
        heights[i / columns] = std::max(heights[i / columns], size.y);
    }
    const auto sum = [](const std::vector<float>& sizes, float gap) {
        return std::accumulate(
            sizes.begin(), sizes.end(), gap * (std::max<float>(static_cast<float>(sizes.size()), 1) - 1));
    };
    const Vector2 whole(sum(widths, m_Gap.x), sum(heights, m_Gap.y));
    const float left = -m_Pivot.x * whole.x;
    // The upper left corner of the current cell. If the table grows upwards, it is the lower left corner.
    Vector2 cell(left, m_GoesUpwards ? -m_Pivot.y * whole.y : (1 - m_Pivot.y) * whole.y);
    for (size_t i = 0; i < children.size(); ++i) {
        const Vector2 size(widths[i % columns], heights[i / columns]);
        const Vector2 bottom(cell.x, m_GoesUpwards ? cell.y : cell.y - size.y);
        const Vector2 target = bottom + m_Padding + m_Alignment * (size - m_Padding * 2.0f - bounds[i].Size());
        // Moves a child only if it is more than half a unit away from its place. Otherwise, rounding would move a child
        // with an odd height back and forth.
        const Vector2 way = target - bounds[i].Min(), isOff(glm::greaterThan(glm::abs(way), Vector2(0.51f)));
        children[i]->SetLocalPosition(children[i]->LocalPosition() + Vector3(glm::round(way) * isOff, 0));
        cell.x += size.x + m_Gap.x;
        if (i % columns == columns - 1) cell = {left, cell.y + LineSign() * (size.y + m_Gap.y)};
    }
}

void Grid::Place(const std::vector<SceneObject*>& children) {
    const size_t columns = ColumnsFor(children.size());
    for (size_t i = 0; i < children.size(); ++i) {
        const Vector2 place = m_Offset + m_Cell * Vector2(i % columns, LineSign() * static_cast<float>(i / columns));
        children[i]->SetLocalPosition({place, children[i]->LocalPosition().z});
    }
}

}  // namespace qd
