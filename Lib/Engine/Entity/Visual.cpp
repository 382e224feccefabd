/*
 * Turns an entity's state into the picture or model on screen and the effects around it. Changes
 * of data and focus end in `UpdateState`, which passes `CurrentState` to `SetState`; this starts
 * the state's effects, looks up the url for state and skin, and loads it or takes it from the
 * cache. Loads end in `OnDisplayLoad` or `OnDisplay3DLoad`, which compare their url with
 * `mCurrentUrl`, so a late result isn't shown. Pictures stay in `mDisplayCache` for reuse, while
 * models are disposed when they are replaced. Effects can't begin before `Init`, which gathers
 * their places.
 */
#include "Lib/Engine/Entity/Visual.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxMesh.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

static constexpr Logger visualLog = Log::GetLoggerForClass<Visual>();

void Visual::Construct(Ref<const EntityParams> params) {
    // The cast must come before `params` is moved into the base class. It gives null both for null
    // and for parameters of another type.
    mVisualParams = dynamic_cast<const VisualParams*>(params.Get());
    DebugUtils::Assert(!params || mVisualParams, "A visual needs visual parameters: ", Id);
    Entity::Construct(std::move(params));
    mPos = mArea.Min();
    if (mVisualParams) mHotSpot = mVisualParams->HotSpot;
}

void Visual::Init() {
    Entity::Init();
    mDummies.clear();
    if (!mVisualParams) return;
    // If two dummies share a name, `try_emplace` keeps the first.
    for (const Dummy& dummy : mVisualParams->Dummies)
        if (ShouldUseDummy(dummy)) mDummies.try_emplace(dummy.Name, dummy.Position);
    CheckFxSlots();
    mHasPlaces = true;
    // A state set before `Init` has started no effects, as `CreateFxGroup` returns while
    // `mHasPlaces` is false. They are started here.
    CreateFxGroup(mCurrentState);
}

void Visual::InitVisual() {
    SetState(CurrentState());
    SetUpBinds();
}

void Visual::Dispose() {
    Context::RemoveContextBinds(mBinds, *this);
    // The map is emptied before its pictures are disposed, so nothing that this sets off can find
    // them there. The current picture is one of them, so below it is only forgotten.
    for (auto& [url, display] : std::exchange(mDisplayCache, {})) display->Dispose();
    mCurrentDisplay = nullptr;
    SafeDispose(mCurrentDisplay3D);
    SafeDispose(mLoadingDisplay3D);
    RemoveFxInstances([](const FxGroupInstance&) { return true; });
    Entity::Dispose();
}

void Visual::Render(const Vector2& position) {
    if (mCurrentDisplay) {
        mCurrentDisplay->SetPosition(position);
    }
    if (mCurrentDisplay3D) mCurrentDisplay3D->SetTransform(Pos3, Scale3, Rot3);
    if (!mFxInstances.empty()) RenderFxInstances({position, Pos3.z});
}

// ---- State ----

std::string_view Visual::CurrentState() const {
    // Disabled beats every other state, while hover only replaces the normal one: a state chosen
    // by the data stays under the pointer.
    if (IsDisabled()) return STATE_DISABLED;
    const std::string_view state = mVisualParams ? mVisualParams->GetUpdateState(CurrentContext()) : STATE_NORMAL;
    return state == STATE_NORMAL && HasFocus() ? STATE_HOVER : state;
}

void Visual::UpdateState() {
    if (!IsDisposed()) SetState(CurrentState());
}

void Visual::SetState(std::string_view label) {
    if (label != mCurrentState) {
        mCurrentState = label;
        OnStateChanged(mCurrentState);
        OnVisualStateChanged.Raise(mCurrentState);
    }
    // The listeners may have disposed this entity or set another state, so `mCurrentState` is used
    // from here on, not `label`. The lookup also runs for an unchanged label, and then picks up a
    // new skin.
    if (!mVisualParams || IsDisposed()) return;
    std::optional<std::string_view> url = mVisualParams->GetState(mCurrentState, mSkin);
    // A state without a picture of its own, or with a blank hover picture, shows the normal one.
    // If that is missing as well, the display stays as it is.
    if (!url || (mCurrentState == STATE_HOVER && *url == VisualParams::BLANK))
        url = mVisualParams->GetState(STATE_NORMAL, mSkin);
    if (url) SetStateUrl(*url);
}

void Visual::OnStateChanged(std::string_view label) { CreateFxGroup(label); }

void Visual::SetStateUrl(std::string_view url) {
    if (url == mCurrentUrl) return;
    // This must be set before loading starts: the load may end before `CreateDisplay` returns, and
    // its callback compares urls.
    mCurrentUrl = url;
    SafeDispose(mLoadingDisplay3D);
    if (url == VisualParams::BLANK) {
        SetDisplay(nullptr);
        SetDisplay3D(nullptr);
    } else if (mVisualParams->StateParams.empty()) {
        const Ref<GfxDisplay3D> display = CreateDisplay3D(
            mCurrentUrl, Display3DCall::Make<&Visual::OnDisplay3DLoad>(this, mCurrentUrl));
        // If the model was ready at once, `OnDisplay3DLoad` has already made it the current one.
        // Storing it here too would make the next change of url dispose it as an unfinished load.
        if (display != mCurrentDisplay3D) mLoadingDisplay3D = display;
    } else if (auto cached = mDisplayCache.find(url); cached != mDisplayCache.end()) {
        OnDisplayLoad(cached->second, cached->first);
    } else {
        CreateDisplay(mCurrentUrl, DisplayCall::Make<&Visual::OnDisplayLoad>(this, mCurrentUrl));
    }
}

bool Visual::OnEnter() {
    SetOption(Focus);
    UpdateState();
    return Entity::OnEnter();
}

bool Visual::OnLeave() {
    ClearOption(Focus);
    UpdateState();
    return Entity::OnLeave();
}

void Visual::SetUpBinds() {
    Context::RemoveContextBinds(mBinds, *this);
    if (mVisualParams)
        Context::SetContextBinds(mBinds, *this, &Context::Root(), FullContextStr(), mVisualParams->GetBindString());
}

void Visual::RecreateBinds() {
    SetUpBinds();
    if (mVisualParams) UpdateState();
}

// ---- Effects ----

void Visual::CheckFxSlots() const {
    for (const FxGroupParams& group : mVisualParams->GroupList())
        for (const FxGroupParams::Item& item : group.Items)
            if (!item.Slot.empty() && !FindDummy(item.Slot))
                visualLog.Error("Error when processing FxGroups for ", mVisualParams->ResourceName, ", slot ",
                    item.Slot, " referenced by ", group.Name, " / ", item.Fx, " doesn't exist");
}

void Visual::CreateFxGroup(std::string_view name, float scale) {
    if (!mHasPlaces || !mVisualParams) return;
    const std::vector<FxGroupParams>& groups = mVisualParams->GroupList();
    GroupIndexType kinds = GroupIndexType::None;
    for (const FxGroupParams& group : groups)
        if (group.Name == name) kinds = kinds | group.GroupIndex;
    // The kinds of all groups with this name are collected before anything is removed. Removing
    // group by group would let the second of two groups of the same kind end the effects that the
    // first has just started.
    RemoveFxGroup(kinds);
    for (const FxGroupParams& group : groups) {
        if (group.Name != name) continue;
        for (const FxGroupParams::Item& item : group.Items) {
            // The place is the item's own offset or that of its dummy. Without a place, or for
            // another skin, the handle stays empty and the item is skipped.
            const Vector3* place = item.Slot.empty() ? &item.Offset : FindDummy(item.Slot);
            const FxHandle made = place && item.IsFor(mSkin) ? FxManager::Inst().CreateFxObject(item.Fx, {})
                                                             : FxHandle();
            if (!made) continue;
            made.Get()->Intensity = scale;
            made.Get()->SetVisible(mFxGroupVisible);
            mFxInstances.push_back({made, &item, &group, *place, item.Is3D || !item.Slot.empty()});
        }
    }
}

// Ends and erases the effects that `isMeant` picks. The others never reach `End`, as `&&` stops
// before the comma expression.
void Visual::RemoveFxInstances(auto&& isMeant) {
    std::erase_if(
        mFxInstances, [&](FxGroupInstance& instance) { return isMeant(instance) && (instance.Fx.End(), true); });
}

void Visual::RemoveFxGroup(GroupIndexType kinds) {
    RemoveFxInstances(
        [kinds](const FxGroupInstance& instance) { return HaveCommonGroup(instance.Group->GroupIndex, kinds); });
}

void Visual::RemoveFxGroup(std::string_view name) {
    RemoveFxInstances([name](const FxGroupInstance& instance) { return instance.Group->Name == name; });
}

void Visual::SetFxGroupVisible(bool value) {
    mFxGroupVisible = value;
    for (const FxGroupInstance& instance : mFxInstances)
        if (FxObject* fx = instance.Fx.Get()) fx->SetVisible(value);
}

void Visual::RenderFxInstances(const Vector3& position) {
    for (const FxGroupInstance& instance : mFxInstances)
        if (FxObject* fx = instance.Fx.Get()) RenderFxInstance(*fx, instance, position);
}

void Visual::RenderFxInstance(FxObject& fx, const FxGroupInstance& instance, const Vector3& position) {
    const SceneObject* root = instance.IsOnModel && mCurrentDisplay3D ? mCurrentDisplay3D->Root() : nullptr;
    // On a model, the offset is scaled and turned with it. Without one, `position` (100, 50, 0)
    // and an offset of (10, 0, 5) put the effect at (110, 50) with `PosZ` 5.
    const Vector3 place = position + (root ? root->DirectionToWorld(instance.Offset * Scale3) : instance.Offset);
    fx.SetPosition(Vector2(place));
    fx.PosZ = place.z;
}

// ---- Pictures and models ----

void Visual::CreateDisplay(std::string_view state, Ref<DisplayCall> onLoaded) {
    mVisualParams->CreateInstance(state, onLoaded);
}

Ref<GfxDisplay3D> Visual::CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) {
    auto mesh = New<GfxMesh>();
    PreprocessMesh(*mesh);
    mesh->Init(mVisualParams);
    mesh->Load(url, std::move(onLoaded), mSkin);
    return mesh;
}

void Visual::OnDisplayLoad(Ref<GfxDisplay> display, std::string_view url) {
    if (!display) return;  // the error has been reported
    Ref<GfxDisplay>& cached = mDisplayCache[std::string(url)];
    // The same url is loaded twice if the state changes away and back before the first load ends.
    // The cache holds one picture per url, so the earlier one goes.
    if (cached != display) SafeDispose(cached);
    cached = display;
    if (url != mCurrentUrl) return display->OnStoredInCache();
    display->SetPosition({});
    SetDisplay(display);
    mHotSpot = display->HotSpot();
    ExtractSize(*display);
    UpdateVisualPosition();
}

void Visual::ExtractSize(GfxDisplay& display) {
    const Vector2 size = display.Size();
    // A picture without a size takes that of the entity; otherwise the entity takes the picture's.
    if (size.x <= 0 || size.y <= 0) return display.SetSize(mArea.Size());
    mArea.width = size.x;
    mArea.height = size.y;
}

void Visual::SetDisplay(const Ref<GfxDisplay>& display) {
    // The old picture isn't disposed, as `mDisplayCache` still holds it and may show it again.
    if (mCurrentDisplay && mCurrentDisplay != display) mCurrentDisplay->OnStoredInCache();
    mCurrentDisplay = display;
    if (!display) return;
    display->OnLoadedFromCache();
    display->SetContext(CurrentContext());
}

void Visual::OnDisplay3DLoad(Ref<GfxDisplay3D> display, std::string_view url) {
    if (url != mCurrentUrl) return display->Dispose();
    mLoadingDisplay3D = nullptr;
    SetDisplay3D(display);
}

void Visual::SetDisplay3D(const Ref<GfxDisplay3D>& display) {
    if (mCurrentDisplay3D != display) SafeDispose(mCurrentDisplay3D);
    mCurrentDisplay3D = display;
}

bool Visual::HasDisplay() const {
    return mCurrentDisplay ? mCurrentDisplay->IsLoaded() : mCurrentDisplay3D || mCurrentUrl == VisualParams::BLANK;
}

// The result points into `mDummies`, so it becomes invalid when `Init` runs again.
const Vector3* Visual::FindDummy(std::string_view name) const {
    auto found = mDummies.find(name);
    return found == mDummies.end() ? nullptr : &found->second;
}

// ---- Position ----

void Visual::UpdateVisualPosition() {
    // With `mPos` (200, 100) and a hot spot of (16, 32), the corner lies at (184, 68).
    mArea.x = mPos.x - mHotSpot.x;
    mArea.y = mPos.y - mHotSpot.y;
}

void Visual::SetPos(const Vector2& value) {
    mPos = value;
    UpdateVisualPosition();
}

void Visual::SetHotSpot(const Vector2& value) {
    mHotSpot = value;
    UpdateVisualPosition();
}

void Visual::SetArea(const Rect& value) {
    const bool isResized = value.Size() != mArea.Size();
    mArea = value;
    if (isResized && mCurrentDisplay) mCurrentDisplay->SetSize(value.Size());
}

// Also tests children that don't take input themselves, such as the head of a turret, as they are parts of this entity.
bool Visual::IsSeenAt(const PickQuery& query) const {
    if (mCurrentDisplay && mCurrentDisplay->IsSeenAt(query.Shown)) return true;
    if (mCurrentDisplay3D && mCurrentDisplay3D->IsSeenAt(query.Ground)) return true;
    return std::ranges::any_of(Children(), [&](const Ref<Entity>& child) {
        const auto* part = child->HasOption(NoEvents) && !child->IsHidden() ? dynamic_cast<const Visual*>(child.Get())
                                                                            : nullptr;
        return part && part->IsSeenAt(query);
    });
}

void Visual::Pick(PickQuery& query) {
    Entity::Pick(query);
    if (!HasEvents() || IsDisabled() || !IsSeenAt(query)) return;
    std::pair place(0, 0.f);  // first the index of the layer, then the depth
    if (mCurrentDisplay) place = {mCurrentDisplay->Layer(), mCurrentDisplay->Depth()};
    else if (mVisualParams) {
        const GfxViewport* ofModels = Gfx::Inst().GetViewport(mVisualParams->Viewport);
        if (ofModels) place.first = ofModels->Layer();
    }
    // Pairs compare the layer first, so (2, 0.1) is in front of (1, 0.9). On a tie, the entity
    // found earlier stays in front.
    if (query.Front && place <= query.Place) return;
    query.Front = this;
    query.Place = place;
}

uint8_t Visual::TestMaskHit(const Vector2& point) const {
    // With the area's corner at (100, 100) and a mask of 16 by 16 elements, the point (120, 108)
    // gives x = 5 and y = 2, so the index is 5 + 16 * (16 - 2) = 229.
    const int x = ToInt(static_cast<double>((point.x - mArea.x) * HITMASK_SCALE)),
              y = ToInt(static_cast<double>((point.y - mArea.y) * HITMASK_SCALE));
    // A negative index becomes a very large number here, which the next line rejects, too.
    const auto index = static_cast<size_t>(x + mVisualParams->HitMaskWidth() * (mVisualParams->HitMaskHeight() - y));
    return index < mVisualParams->HitMask().size() ? mVisualParams->HitMask()[index] : 0;
}

float Visual::FindThisCoverageAt(const Vector2& point, int start, int end) {
    if (!HasHitMask()) return Entity::FindThisCoverageAt(point, start, end);
    int hits = 0;
    // Both ends are included: from -1 to 1, 3 by 3 points are tested and the sum is divided by 9.
    // `start` must not be greater than `end`.
    for (int x = start; x <= end; ++x)
        for (int y = start; y <= end; ++y) hits += TestMaskHit(point + Vector2(x, y));
    return static_cast<float>(hits) / static_cast<float>((end - start + 1) * (end - start + 1));
}

}  // namespace qd
