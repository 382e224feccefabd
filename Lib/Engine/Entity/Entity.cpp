/*
 * Implements the tree of interface and scene entities: who contains whom, where things lie, what
 * is at a point, how they are drawn and which data they show. An entity holds references to its
 * children, whose order gives both their depth and the order in which they are searched. Positions
 * are relative to the parent, so searches subtract them on the way down and drawing adds them up.
 * Changes to the tree or to a context string raise a shared counter, which tells entities to check
 * their stored data path. Layers convert screen points for the camera they use.
 */
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"

namespace qd {

// The full path of the entity in the data tree. It is only parsed again when its text has changed.
struct Entity::PreparedPath {
    // The value of the shared counter when the path was last checked. While the two are equal, the
    // path still holds.
    uint32_t TreeChanges;
    std::string Text;
    ContextPath Path;
};

Entity::Entity() = default;

Entity::~Entity() {
    // A child that is referenced elsewhere outlives this entity, so its link to the parent is cut.
    for (const Ref<Entity>& child : mChildren) child->mParent = nullptr;
}

std::string Entity::TextForm() const { return TypeName(typeid(*this)) + " " + Id; }

void Entity::Construct(Ref<const EntityParams> params) {
    mParams = std::move(params);
    if (mParams) mArea = mParams->Area;
}

void Entity::Init() {
    InitVisual();
    // Init may change the list, so it is walked by index, and the reference keeps the child alive
    // during its own Init.
    for (size_t i = 0; i < mChildren.size(); ++i) Ref(mChildren[i])->Init();
}

void Entity::Dispose() {
    SetOption(NoEvents);
    // The children go first, while this entity still has its place in the tree.
    RemoveAllChildren();
    Unlink();
    Disposable::Dispose();
}

// ---- Parents and children ----

int Entity::CompareOrder(const Entity& a, const Entity& b) {
    // A result of 1 means that `a` comes before `b`, which is what Sort and InsertChild test for.
    // Orders 2 and 5 give 1, so the smaller order goes first.
    if (a.mOrder == b.mOrder) return 0;
    return a.mOrder < b.mOrder ? 1 : -1;
}

// Removes a child and hands its reference to the caller, who decides whether it lives on. For null
// or an entity that isn't a child, the result is null and nothing changes.
Ref<Entity> Entity::TakeOut(const Entity* entity) {
    auto found = std::ranges::find_if(mChildren, [&](const Ref<Entity>& child) { return child.Get() == entity; });
    if (!entity || found == mChildren.end()) return nullptr;
    Ref<Entity> taken = std::move(*found);
    mChildren.erase(found);
    taken->mParent = nullptr;
    // The children behind the gap now have outdated depths. They are corrected by the next
    // RefreshDepth, not here.
    SetOption(DepthDirty);
    ++sTreeChanges;
    return taken;
}

Entity& Entity::AddChildAt(const Ref<Entity>& added, size_t index) {
    const Ref<Entity> entity = added;  // a copy, since `added` may refer to an element of the list that changes here
    // The entity leaves its old parent before the index is limited. If that parent is this entity,
    // the list is now one shorter: moving one of three children to index 3 puts it at 2, the end.
    entity->Unlink();
    index = std::min(index, mChildren.size());
    mChildren.insert(mChildren.begin() + static_cast<std::ptrdiff_t>(index), entity);
    entity->mParent = this;
    ++sTreeChanges;
    // Children before the index keep their depths, unless an earlier removal left depths to
    // correct; then all are gone through.
    RefreshDepth(HasOption(DepthDirty) ? 0 : index);
    return *entity;
}

// Puts the entity before the first child it should precede, and behind equal ones, so a sorted
// list stays sorted. With orders 1, 3, 3 and 5, a new 3 gets index 3.
void Entity::InsertChild(const Ref<Entity>& added, Comparison comparison) {
    const Ref<Entity> entity = added;
    // Done before the search, so that the entity isn't compared with itself and the index fits the
    // shortened list.
    entity->Unlink();
    const auto next = std::ranges::find_if(
        mChildren, [&](const Ref<Entity>& child) { return comparison(*entity, *child) == 1; });
    AddChildAt(entity, static_cast<size_t>(next - mChildren.begin()));
}

// Returns the parent that was found, which may be this entity itself. If the result is null, the
// entity wasn't added.
Entity* Entity::AddChildTo(const Ref<Entity>& entity, std::string_view id) {
    Entity* parent = FindChild(id);
    if (parent) parent->AddChild(entity);
    return parent;
}

void Entity::RemoveChild(Entity* entity) {
    DebugUtils::Assert(entity, "Attempting to remove a null entity child");
    TakeOut(entity);
}

void Entity::RemoveAllChildren() {
    while (!mChildren.empty())  // a child may add another one while it is disposed
        for (const Ref<Entity>& child : std::exchange(mChildren, {})) {
            // The children were moved out of the list first, so nothing they do while being
            // disposed can disturb this loop. They have no parent by the time they unlink
            // themselves.
            child->mParent = nullptr;
            child->Dispose();
        }
    ++sTreeChanges;
}

void Entity::SetChildTop(Entity* entity) {
    // The top child is the one at index 0, with depth 0. If the entity isn't a child, nothing
    // happens.
    if (const Ref<Entity> child = TakeOut(entity)) AddChildAt(child, 0);
}

void Entity::Sort(Comparison comparison) {
    // Children that compare as equal keep their order. The tree counter isn't raised, as paths
    // don't depend on the order of siblings.
    std::ranges::stable_sort(
        mChildren, [&](const Ref<Entity>& a, const Ref<Entity>& b) { return comparison(*a, *b) == 1; });
    RefreshDepth(0);
}

// Gives the children depths by their index. Since the mark for outdated depths is cleared, a
// caller that starts above 0 must know that the children before that are right.
void Entity::RefreshDepth(size_t startIndex) {
    ClearOption(DepthDirty);
    for (size_t i = startIndex; i < mChildren.size(); ++i) {
        const float depth = static_cast<float>(i) * DepthMultiplier;
        if (mChildren[i]->mDepth != depth) mChildren[i]->SetDepth(depth);
    }
}

// The nearest parent comes first and the root last.
std::vector<Entity*> Entity::GetParents() const {
    std::vector<Entity*> parents;
    for (Entity* parent = mParent; parent; parent = parent->mParent) parents.push_back(parent);
    return parents;
}

std::vector<Entity*> Entity::GetSelfAndParents() const {
    std::vector<Entity*> chain = GetParents();
    chain.insert(chain.begin(), const_cast<Entity*>(this));
    return chain;
}

// An entity doesn't count as its own descendant.
bool Entity::IsDescendant(const Entity& entity) const {
    const Entity* parent = mParent;
    while (parent && parent != &entity) parent = parent->mParent;
    return parent != nullptr;
}

// The search starts with the parent, so for a layer the result is the layer around it, if there is
// one.
Layer* Entity::GetLayer() const {
    for (Entity* parent = mParent; parent; parent = parent->mParent)
        if (auto* layer = dynamic_cast<Layer*>(parent)) return layer;
    return nullptr;
}

EntityManager* Entity::Owner() const {
    EntityManager& manager = EntityManager::Inst();
    // The root is compared separately because it isn't a descendant of itself. An entity outside
    // the manager's tree has no owner.
    return this == manager.EntityRoot() || (manager.EntityRoot() && IsDescendant(*manager.EntityRoot())) ? &manager
                                                                                                         : nullptr;
}

// For "a.b" it finds "a" at any depth below this entity, then "b" at any depth below that. The
// first "a" is final: if it has no "b", other entities with that name aren't tried.
Entity* Entity::FindChild(std::string_view id) {
    if (id.empty()) return nullptr;
    if (id == Id) return this;
    Entity* found = this;
    for (std::string_view part : Split(id, '.'))
        if (found) found = found->FindInSubtree(part);
    return found;
}

Entity* Entity::FindInSubtree(std::string_view id) const {
    // Goes down through a child's whole subtree before its next sibling, so a deep match under the
    // first child wins over the second child.
    for (const Ref<Entity>& child : mChildren) {
        if (child->Id == id && !id.empty()) return child.Get();
        if (Entity* found = child->FindInSubtree(id)) return found;
    }
    return nullptr;
}

// Logs the tree with two more spaces for each level, and returns the number of entities without
// children. A parent of one childless child and of another that has two such children gives 3.
int Entity::GetNumChildrenRecursive(int offset) const {
    const std::string resource = mParams ? ", " + mParams->ResourceName : "";
    log.Info(std::string(static_cast<size_t>(offset), ' '), Id, ", type: ", TypeName(typeid(*this)), resource);
    int leaves = mChildren.empty() ? 1 : 0;
    for (const Ref<Entity>& child : mChildren) leaves += child->GetNumChildrenRecursive(offset + 2);
    return leaves;
}

// ---- Position ----

void Entity::SetPos(const Vector2& value) {
    // The position and the corner of the area are kept equal here and in SetArea, because searches
    // use both.
    mPos = value;
    mArea.x = value.x;
    mArea.y = value.y;
}

void Entity::SetArea(const Rect& value) {
    mArea = value;
    mPos = value.Min();
}

// The entity's own position isn't part of the sum. With parents at (10, 0) and (5, 5) the result
// is (15, 5).
Vector2 Entity::ParentsPos() const {
    Vector2 sum{};
    for (const Entity* parent = mParent; parent; parent = parent->mParent) sum += parent->mPos;
    return sum;
}

Rect Entity::AbsArea() const {
    const Vector2 corner = mArea.Min() + ParentsPos();
    return {corner.x, corner.y, mArea.width, mArea.height};
}

void Entity::Centre() {
    // A width of 40 in a parent of 100 gives x = 30. Without a parent the entity stays where it
    // is.
    if (mParent) SetPos((mParent->mArea.Size() - mArea.Size()) / 2.0f);
}

// ---- Finding entities at a point ----

Entity* Entity::FindAt(const Vector2& point) {
    if (!HasEvents()) return nullptr;
    // Children are placed relative to this entity. The point (50, 50) with a position of (30, 10)
    // becomes (20, 40) for them.
    const Vector2 inside = point - mPos;
    for (const Ref<Entity>& held : mChildren) {
        Entity& child = *held;
        // A child with children of its own is searched even if the point is outside its area,
        // since they may reach beyond it.
        if (child.mHitsWithinArea && child.mChildren.empty() && !child.mArea.Contains(inside)) continue;
        if (Entity* found = child.FindAt(inside)) return found;
    }
    // Children were asked first, so they win over their parent. A disabled entity isn't a result
    // itself, but its children can be.
    return IsDisabled() ? nullptr : FindThisAt(point);
}

Entity* Entity::FindThisAt(const Vector2& point) {
    if (!mArea.Contains(point) || !IsMaskHit(point)) return nullptr;
    // Stored in the coordinates of the parent, like the area it was compared with.
    FindAtLocalPosition = point;
    return this;
}

void Entity::Pick(PickQuery& query) {
    if (!HasEvents()) return;
    // A child that is neither seen nor has children can't contribute anything, so it is passed
    // over.
    for (const Ref<Entity>& child : mChildren)
        if (child->mIsSeen || !child->mChildren.empty()) child->Pick(query);
}

bool Entity::IsInsideRect(const Rect& rect) const {  // true also if they only touch
    return rect.x <= mArea.x + mArea.width && mArea.x <= rect.x + rect.width && rect.y <= mArea.y + mArea.height
        && mArea.y <= rect.y + rect.height;
}

Entity* Entity::FindThisIn(const Rect& rect) {
    if (!IsInsideRect(rect)) return nullptr;
    // Here the corner of the searched square is stored, as there is no single point.
    FindAtLocalPosition = rect.Min();
    return this;
}

float Entity::FindThisCoverageAt(const Vector2& point, int start, int end) {
    if (IsDisabled()) return 0;
    int hits = 0;
    // Both ends are included: from -1 to 1 nine points around the given one are tested, and three
    // hits give a third. `end` must not be less than `start`.
    for (int x = start; x <= end; ++x)
        for (int y = start; y <= end; ++y) hits += IsInsideArea(point + Vector2(x, y)) ? 1 : 0;
    return static_cast<float>(hits) / static_cast<float>((end - start + 1) * (end - start + 1));
}

std::vector<Entity*> Entity::FindAllInArea(const Vector2& point, float distance, const Test& test, int num) {
    std::vector<Entity*> found;
    // The limit is handed on by reference, so the whole search counts down one number.
    CollectInArea(point, distance, test, num, found);
    return found;
}

void Entity::CollectInArea(
    const Vector2& point, float distance, const Test& test, int& left, std::vector<Entity*>& found) {
    if (!HasEvents()) return;
    // The distance is the full side of a square around the point, so 10 reaches 5 to each side.
    const Vector2 corner = point - distance / 2;
    if (test(*this) && FindThisIn({corner.x, corner.y, distance, distance})) {
        found.push_back(this);
        --left;
        // The children of an entity that was found aren't searched.
        return;
    }
    // The limit is tested before each child, so the search stops as soon as enough are found.
    for (size_t i = 0; i < mChildren.size() && left >= 1; ++i)
        mChildren[i]->CollectInArea(point - mPos, distance, test, left, found);
}

// ---- State ----

void Entity::Hide() {
    // An entity that is already hidden ends the walk here, so its children aren't visited.
    if (IsHidden()) return;
    SetOption(Hidden | PrevVisibleState);
    for (const Ref<Entity>& child : mChildren) child->Hide();
}

void Entity::Show() {
    if (!IsHidden()) return;
    ClearOption(Hidden);
    for (const Ref<Entity>& child : mChildren) child->Show();
}

void Entity::Select() {
    // The option is set before the events, so that handlers already see the entity as selected.
    SetOption(Selected);
    SendEntityEvent("OnSelect");
    OnSelect.Raise();
}

void Entity::Deselect() {
    ClearOption(Selected);
    OnDeselect.Raise();
}

// Sends the event and returns false whatever came of it.
bool Entity::OnEnter() { return SendEntityEvent("OnEnter"), false; }

bool Entity::OnLeave() { return SendEntityEvent("OnLeave"), false; }

// ---- The data tree ----

void Entity::SetContextStr(std::string_view value) {
    // Setting the same text again leaves the counter alone and spares other entities a check of
    // their paths.
    if (mContextStr == value) return;
    mContextStr = value;
    ++sTreeChanges;
}

std::string Entity::JoinContextStr() const {
    const Entity* entity = this;
    // Entities without a text of their own use that of the nearest parent that has one. If there
    // is none, the path is empty.
    while (entity->mContextStr.empty())
        if (!(entity = entity->mParent)) return {};
    // A leading '/' makes the text absolute, so parents are no longer asked. With "/player" above
    // "ships", the entity below gets "/player.ships".
    if (entity->mContextStr.front() == '/' || !entity->mParent) return entity->mContextStr;
    std::string path = entity->mParent->JoinContextStr();
    return path.empty() ? entity->mContextStr : (path += '.') += entity->mContextStr;
}

const Entity::PreparedPath& Entity::Path() const {
    // The counter is shared by all entities, so a change anywhere causes the text to be joined
    // again. The costlier parsing is repeated only if that text differs.
    if (!mPath || mPath->TreeChanges != sTreeChanges) {
        std::string text = JoinContextStr();
        if (!mPath || mPath->Text != text)
            mPath = std::make_unique<PreparedPath>(sTreeChanges, text, ContextPath(text));
        mPath->TreeChanges = sTreeChanges;
    }
    return *mPath;
}

const std::string& Entity::FullContextStr() const { return Path().Text; }

// Looked up at each call, since the path is kept and not the data. Null if the data doesn't exist.
Context* Entity::CurrentContext() const { return Context::Root().Exists(Path().Path); }

// Null if either this entity's data or the place looked up in it is missing.
Context* Entity::GetContext(std::string_view lookup) const {
    Context* own = CurrentContext();
    return own ? own->Exists(lookup) : nullptr;
}

bool Entity::HasAudioProperty(std::string_view key, std::string_view value) const {
    const Context* own = CurrentContext();
    return own && own->Item(key).Text() == value;
}

// ---- Drawing ----

void Entity::GfxUpdate(const Vector2& offset) {
    // The offset is the summed position of the parents, so children receive the position of this
    // entity as theirs.
    const Vector2 position = mPos + offset;
    Render(position);
    for (size_t i = 0; i < mChildren.size(); ++i) {  // by index, since a child may be removed while it is drawn
        Entity& child = *mChildren[i];
        // A child that isn't drawn is still visited if it has children, which may be drawn
        // themselves.
        if (child.mIsDrawn || !child.mChildren.empty()) child.GfxUpdate(position);
    }
}

// ---- Layer ----

Layer::Layer(std::string_view name, Draws draws) {
    Id = name;
    // A layer created without drawing can be registered later with the same method.
    if (draws == Draws::YES) RegisterForGfxUpdate();
}

Camera* Layer::GetCamera() const { return mCamera.Get(); }

void Layer::SetCamera(Camera* value) { mCamera = value; }

void Layer::RegisterForGfxUpdate() { EntityManager::Inst().AddDrawnLayer(*this); }

void Layer::Init() {
    Entity::Init();
    UpdateSize();
}

void Layer::UpdateSize() {
    // Only the layer with this name covers the screen; the area of others isn't touched.
    if (Id == "dialog") SetArea({0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())});
}

Entity* Layer::FindAt(const Vector2& point) {
    ISceneView* view = mCamera ? ISceneView::Current() : nullptr;
    // With a camera and a current view, the point is converted from the screen to the game before
    // the children are searched. Otherwise it is used as it is.
    return Entity::FindAt(view ? view->ScreenToGamePos(point, *mCamera) : point);
}

void Layer::Pick(PickQuery& query) {
    const ISceneView* view = mCamera ? ISceneView::Current() : nullptr;
    const Vector2 screen = query.Shown;
    if (view) {
        // The two points differ under a camera: one is the camera's own conversion, the other the
        // position the view finds in the game.
        query.Shown = Vector2(mCamera->ScreenToWorld({screen, 0}));
        query.Ground = view->ScreenToGamePos(screen, *mCamera);
    }
    Entity::Pick(query);
    // Both points return to the screen position, so the next layer can convert them with its own
    // camera. This relies on them being equal at the start, as in ViewRoot.
    query.Shown = query.Ground = screen;
}

Entity* ViewRoot::FindAt(const Vector2& screen) {
    // Both points start as the screen position, and layers with a camera replace them for their
    // children.
    PickQuery query{screen, screen};
    Pick(query);
    // A picked entity wins. The search by areas is used only if nothing was picked.
    return query.Front ? query.Front : Entity::FindAt(screen);
}

}  // namespace qd
