/*
 * Brings a model into a viewport or under a custom parent, and answers questions about its height
 * and distances. Load and AssignMesh both lead to Show, which collects the model's parts, builds
 * its boxes and starts the texture loads. The loaded call runs when mAwaited is back at 0.
 * SetTransform places the root and renews the cached world boxes, which the later queries read. A
 * model that fails to load takes the same path with a placeholder.
 */
#include "Lib/Engine/Graphics/GfxMesh.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxMeshBuilder.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Lib/Engine/Graphics/MeshComponents.h"
#include "Platform/Graphics/ParticleSystem.h"
#include "Platform/Graphics/Texture.h"
#include "Platform/Models/ModelTemplate.h"
#include "Platform/Scene/Animator.h"
#include "Platform/Scene/BoxCollider.h"

namespace qd {

// Doesn't set mParams, and without those LoadSharperTextures has nothing to load.
void GfxMesh::Init(std::string_view viewportName) {
    mViewport = Gfx::Inst().GetViewport(viewportName);
    DebugUtils::Assert(static_cast<bool>(mViewport), "GfxMesh: viewport ", viewportName, " doesn't exist");
}

void GfxMesh::Init(Ref<const VisualParams> params) {
    mParams = std::move(params);
    Init(mParams->Viewport);
}

void GfxMesh::SetPieces(Ref<GfxMeshBuilder> value) { mPieces = std::move(value); }

// ---- Loading ----

void GfxMesh::Load(std::string_view url, Ref<LoadedCall> onLoaded, std::string_view skin) {
    mUrl = url;
    mSkin = skin;
    mOnLoaded = std::move(onLoaded);
    // The builder is taken out of mPieces, so it serves one Load. The next one goes by its address
    // unless SetPieces is called again.
    if (const Ref<GfxMeshBuilder> pieces = std::exchange(mPieces, nullptr))
        return pieces->Update(GfxMeshBuilder::BuiltCall::Make<&GfxMesh::OnModelLoaded>(this));
    // An address without an ending means an .fbx file: "ship" loads "ship.fbx". mUrl stays as it
    // was given, since the textures are looked up by it.
    const bool hasEnding = ContentAddress::StripExtension(url).size() < url.size();
    DataManager::Inst().Load(hasEnding ? mUrl : mUrl + ".fbx",
        DataManager::LoadedCall::Make<&GfxMesh::OnModelLoaded>(this),
        DataManager::ErrorCall::Make<&GfxMesh::OnModelFailed>(this));
}

void GfxMesh::OnModelLoaded(Ref<ZelObject> model) {
    const auto* found = dynamic_cast<const SceneObject*>(model.Get());
    // Null or an object of another type counts as a failed load.
    if (!found) return OnModelFailed({});
    SceneObject& copy = found->Instantiate();
    copy.SetLocalScale({0, 0, 0});  // invisible until `SetTransform` is called
    Show(copy);
}

// The placeholder goes through the normal path, so the loaded call still runs and doesn't tell its
// receiver about the failure.
void GfxMesh::OnModelFailed(std::string_view) {
    log.Error("There is no model ", mUrl);
    OnModelLoaded(MakeTemplate(*Model::Placeholder()));
}

// Works on the given object itself, not on a copy, and Dispose later disposes of it. Its scale
// isn't set to 0 first, unlike that of a loaded model.
void GfxMesh::AssignMesh(SceneObject& model, std::string_view url, std::string_view skin) {
    mUrl = url;
    mSkin = skin;
    Show(model);
}

// Removes objects that draw nothing and have no children. They only mark positions.
static void RemoveDummies(SceneObject& object) {
    // Goes through a copy of the list, because destroying a child changes the original. An object
    // that loses all its children here stays, since it is tested only before they are removed.
    for (const Ref<SceneObject>& child : std::vector(object.Children())) {
        if (!child->Children().empty()) RemoveDummies(*child);
        else if (!child->Get<Renderer>()) child->DestroyNow();
    }
}

template <class T> static void Collect(const SceneObject& root, std::vector<WeakRef<T>>& list, Inactive inactive) {
    const std::vector<T*> found = root.GetAllInSubtree<T>(inactive);
    list.assign(found.begin(), found.end());
}

void GfxMesh::Show(SceneObject& model) {
    mRoot = &model;
    // The model counts as one stage until the end of this method. Without that, a texture that
    // arrives at once could set off the loaded call while the mesh is half set up.
    ++mAwaited;
    if (!mViewport && !mCustomParent) {
        log.Error("Mesh ", mUrl, " doesn't have viewport set, or the viewport doesn't exist");
        model.SetActive(false);
        // The model stays hidden, but the stage still ends, so nobody waits for the loaded call in
        // vain.
        return EndStage(true);
    }
    model.SetName(mUrl);
    // bones draw nothing, but are needed
    if (!model.GetInSubtree<SkinnedMeshRenderer>(Inactive::INCLUDE)) RemoveDummies(model);
    for (MeshRenderer* renderer : model.GetAllInSubtree<MeshRenderer>(Inactive::INCLUDE)) {
        // In a preview both lists stay empty, and that is what makes the material methods do
        // nothing there.
        if (mIsInPreview) break;
        // Each renderer goes into one of the two lists: those whose object has an override
        // component are changed through it, the others directly.
        if (auto* looks = renderer->Object().Get<MeshMaterialOverrideComponent>()) mLooks.push_back(looks);
        else mFixedRenderers.push_back(renderer);
    }
    Collect(model, mEffects, Inactive::SKIP);
    for (const WeakRef<FxQualityLevelComponent>& effects : mEffects) effects->CreateTemplates(mIsInPreview);
    CollectBoxes();
    Collect(model, mBehaviours, Inactive::INCLUDE);
    mAnimator = model.Get<Animator>();
    // These are views that don't own their text. TriggerAnimation therefore reads them only while
    // the animator exists.
    if (mAnimator) mTriggers = mAnimator->Triggers();
    Collect(model, mParticleSystems, Inactive::INCLUDE);

    LoadSharperTextures();
    if (mCustomParent) model.SetParent(mCustomParent.Get(), Keep::LOCAL_PLACE);
    else mViewport->AddEngineMesh(model, GfxViewport::Whole::WITH_SUBTREE);
    // A custom layer of 0 or more wins over that of the viewport. With neither, this is -1 and the
    // objects keep the layers they have.
    const int layer = mCustomLayer >= 0 || !mViewport ? mCustomLayer : mViewport->CullingLayer();
    if (layer >= 0)
        model.VisitSubtree(Inactive::INCLUDE, [layer](SceneObject& object) { return object.SetLayer(layer), false; });
    if (!mVisible) model.SetActive(false);  // the model was hidden while it was being loaded
    EndStage(true);
}

void GfxMesh::EndStage(bool isAwaited) {
    // A stage that isn't awaited never raised the count, so it must not lower it.
    if (!isAwaited || --mAwaited > 0) return;
    // The call is taken out before it runs. It can thus start another Load with a new call, which
    // isn't overwritten afterwards.
    if (const Ref<LoadedCall> onLoaded = std::exchange(mOnLoaded, nullptr)) onLoaded->Process(this);
}

void GfxMesh::LoadSharperTextures() {
    const MaterialSkinCrunchedParams* skin = mParams ? mParams->CrunchedData.Find(mUrl, mSkin) : nullptr;
    if (!skin) return;
    for (const HighResTextureCrunchedParams& entry : skin->HighResTextures) LoadTexture(entry);
}

void GfxMesh::LoadTexture(const HighResTextureCrunchedParams& entry) {
    SceneObject* below = mRoot->FindChild(entry.SceneObjectName);
    // An entry whose name matches no child applies to the root.
    SceneObject& target = below ? *below : *mRoot;
    auto* renderer = target.Get<MeshRenderer>();
    // These exits come before mAwaited is raised, so a skipped entry can't hold up the loaded
    // call. A material with a tag named like the slot is skipped too.
    if (entry.TextureSlotName.empty() || !renderer || !renderer->SharedMaterial()
        || !renderer->SharedMaterial()->Tag(entry.TextureSlotName).empty())
        return;
    if (!entry.BatchingMaterialID.empty()) {
        renderer->SetMaterial(
            Gfx::Inst().GetDynamicBatchingMaterial(entry.BatchingMaterialID, *renderer->SharedMaterial()));
        // ForEachMaterial reads this tag later and then changes the shared material instead of
        // asking for the renderer's own.
        target.VisitSubtree(Inactive::INCLUDE,
            [](SceneObject& object) { return object.SetTag(GfxEngineMesh::SHARED_MATERIAL_TAG), false; });
    }
    // Must come after SetMaterial above, so that the texture goes into the batching material and
    // not into the one it replaced.
    const Ref<Material> material = entry.BatchingMaterialID.empty() ? renderer->OwnMaterial()
                                                                    : renderer->SharedMaterial();
    auto* looks = target.Get<MeshMaterialOverrideComponent>();

    // Only files on the disk delay the loaded call; other textures may appear after it. The count
    // goes up before Load, in case the answer comes at once.
    const bool isAwaited = DataManager::Inst().IsFileOnDisk(entry.Url);
    mAwaited += isAwaited;
    DataManager::Inst().Load(entry.Url,
        DataManager::LoadedCall::Make<&GfxMesh::OnTextureLoaded>(
            this, material, entry.TextureSlotName, Ref(looks), isAwaited),
        DataManager::ErrorCall::Make<&GfxMesh::OnTextureFailed>(this, isAwaited));
}

// The material was chosen when the load began, so a later swap on the renderer doesn't redirect
// the texture. A result that isn't a texture leaves the material alone but still ends its stage.
void GfxMesh::OnTextureLoaded(Ref<ZelObject> texture, Ref<Material> material, std::string_view slot,
    Ref<MeshMaterialOverrideComponent> looks, bool isAwaited) {
    if (auto* found = dynamic_cast<Texture*>(texture.Get())) material->Set(slot, Ref<Texture>(found));
    if (looks) looks->UpdateTexture(slot);
    EndStage(isAwaited);
}

// the model keeps its old texture
void GfxMesh::OnTextureFailed(std::string_view, bool isAwaited) { EndStage(isAwaited); }

void GfxMesh::Dispose() {
    // Comes before the root is disposed of, while the viewport can still be given the object. A
    // model under a custom parent wasn't added to the viewport.
    if (mRoot && !mCustomParent && mViewport) mViewport->RemoveEngineMesh(*mRoot, GfxViewport::Whole::WITH_SUBTREE);
    SafeDispose(mRoot);
    mOnLoaded = nullptr;
    GfxDisplay3D::Dispose();
}

// ---- Position and animation ----

void GfxMesh::SetVisible(bool value) {
    // Before there is a model only the flag changes, and Show applies it later.
    if (std::exchange(mVisible, value) != value && mRoot) mRoot->SetActive(value);
}

// More than a setter: each call also updates the behaviours, even if the place is the same. Calls
// before the model is shown are dropped, not remembered.
void GfxMesh::SetTransform(const Vector3& position, const Vector3& scale, const Quaternion& rotation) {
    if (!mRoot) return;
    Quaternion turned = rotation;
    for (const WeakRef<MeshBehaviourComponent>& behaviour : mBehaviours) {
        if (!behaviour) continue;
        behaviour->UpdateBehaviour();
        // Only a behaviour on the root turns the whole model. Each one starts from the given
        // rotation, so with several on the root the last one wins.
        if (&behaviour->Object() == mRoot.Get()) turned = rotation * behaviour->LocalRotation();
    }
    mRoot->SetLocalPosition(position);
    mRoot->SetLocalScale(scale);
    mRoot->SetLocalRotation(turned);
    // Reads the place back from the root, so it has to follow the three setters.
    UpdateWorldBound();
}

void GfxMesh::TriggerAnimation(std::string_view name) {
    // The animator gets only names it knows, while the effects below get every name.
    if (mAnimator && std::ranges::find(mTriggers, name) != mTriggers.end()) mAnimator->SetTrigger(name);
    for (const WeakRef<FxQualityLevelComponent>& effects : mEffects)
        if (effects) effects->TriggerAnimation(name);
}

// The speed isn't stored, so a call before the model is shown has no effect on it.
void GfxMesh::SetAnimationSpeed(float speed) {
    if (mAnimator) mAnimator->SetSpeed(speed);
    for (const WeakRef<ParticleSystem>& particles : mParticleSystems)
        if (particles) particles->SetSimulationSpeed(speed);
}

// ---- Materials ----

template <class F> void GfxMesh::ForEachMaterial(F change) const {
    for (const WeakRef<MeshMaterialOverrideComponent>& looks : mLooks)
        if (Material* material = looks ? looks->CurrentMaterial() : nullptr) change(*material);
    for (const WeakRef<MeshRenderer>& renderer : mFixedRenderers) {
        if (!renderer) continue;
        // For a tagged object the shared material itself is changed, which shows on everything
        // that uses it.
        const bool isShared = renderer->Object().Tag() == GfxEngineMesh::SHARED_MATERIAL_TAG;
        if (const Ref<Material>& material = isShared ? renderer->SharedMaterial() : renderer->OwnMaterial())
            change(*material);
    }
}

// Reaches only renderers with an override component; those in mFixedRenderers keep their material.
void GfxMesh::SwapMaterial(std::string_view look, std::string_view overrideName) {
    for (const WeakRef<MeshMaterialOverrideComponent>& looks : mLooks)
        if (looks) looks->SwapMaterial(look, overrideName);
}

void GfxMesh::SetMaterialValue(Property name, const ShaderValues::Value& value) {
    // The visit unpacks the variant, so Set receives the actual type of the value.
    ForEachMaterial(
        [&](Material& material) { std::visit([&](const auto& known) { material.Set(name, known); }, value); });
}

void GfxMesh::EnableMaterialKeyword(std::string_view keyword) {
    ForEachMaterial([known = Keyword(keyword)](Material& material) { material.EnableKeyword(known); });
}

void GfxMesh::AddPrimeShiftMeshMaterialOverrideComponent() {
    // Makes a second call harmless, since the first one fills mLooks.
    if (!mLooks.empty()) return;
    for (const WeakRef<MeshRenderer>& renderer : mFixedRenderers) {
        // Two renderers on one object share a component: the second finds the one that was added
        // for the first.
        if (!renderer || renderer->Object().Get<MeshMaterialOverrideComponent>()) continue;
        auto& looks = renderer->Object().Add<MeshMaterialOverrideComponent>();
        for (const char* name : {"primeshift_player", "phase_player", "phase_player_dual"})
            looks.materialInfos.push_back({.name = name,
                .textureNames = {"_MainTex", "_BumpMap", "_SpecMap"},
                .visibleFxIds = {0, 1, 2},
                .visibleLinkedObjectIds = {}});
        mLooks.push_back(&looks);
    }
}

// ---- Boxes ----

void GfxMesh::CollectBoxes() {
    mBoxes.clear();
    mLocalBound = {};  // a point at the position of the root, which grows with each box
    mRoot->VisitSubtree(Inactive::SKIP, [this](SceneObject& object) {
        const std::vector<MeshRenderer*> renderers = object.GetAll<MeshRenderer>();
        bool hasColliders = false;
        // Enabled colliders replace the mesh bounds of their object. Colliders on an object
        // without a renderer are ignored.
        for (const BoxCollider* collider : object.GetAll<BoxCollider>())
            if (!renderers.empty() && collider->IsEnabled()) {
                AddBox(&object, collider->LocalBounds());
                hasColliders = true;
            }
        for (const MeshRenderer* renderer : renderers)
            if (!hasColliders && renderer->GetMesh()) AddBox(&object, renderer->GetMesh()->GetBounds());
        return false;
    });
    UpdateWorldBound();
}

void GfxMesh::AddBox(const SceneObject* node, const Bounds& bounds) {
    // Climbs from the object to the root and leaves out the root's own place, which
    // UpdateWorldBound adds.
    Box box{bounds.Center, bounds.Extents};
    // The scale of a parent changes only the size of the box, not its position. The models were made with this rule.
    for (; node != mRoot.Get(); node = node->Parent()) {
        // A box with extents 1 in a child at x = 3 with scale 2, under a parent at x = 1 with
        // scale 2, ends at x = 4 with extents 4.
        box.Center = node->LocalRotation() * box.Center + node->LocalPosition();
        box.Rotation = node->LocalRotation() * box.Rotation;
        box.Extents *= node->LocalScale().x;
    }
    mBoxes.push_back(box);
    mLocalBound.Add(Bounds{{}, box.Extents}.Transformed(PlacementMatrix(box.Center, box.Rotation, {1, 1, 1})));
}

// Needs a root. Has to run after each change to the boxes or to the root's place, or the queries
// answer for the old place.
void GfxMesh::UpdateWorldBound() {
    mPosition = mRoot->LocalPosition();
    mRotation = mRoot->LocalRotation();
    mScale = mRoot->LocalScale().x;
    mWorldBox = {mPosition + mRotation * (mScale * mLocalBound.Center), mScale * mLocalBound.Extents, mRotation};
    mWorldBound = Bounds{{}, mWorldBox.Extents}.Transformed(PlacementMatrix(mWorldBox.Center, mRotation, {1, 1, 1}));
    // Undoes rotation and scale in one step. For scale 0 the divisor is 1, and
    // TransformPointToLocal handles that case without this matrix.
    mToLocal = glm::mat3_cast(inverse(mRotation)) / (mScale == 0 ? 1 : mScale);
    mPlaced.clear();
    for (const Box& box : mBoxes) {
        const glm::mat3 back = glm::mat3_cast(inverse(mRotation * box.Rotation));
        // The center is stored along the axes of the box, so FindTop only has to turn its ray once
        // per box. As in AddBox, the scale changes the extents and not the center.
        mPlaced.push_back({back, back * (mPosition + mRotation * box.Center), mScale * box.Extents});
    }
}

Vector3 GfxMesh::TransformPointToLocal(const Vector3& point) const {
    // At scale 0 the model has shrunk to a point, so each world point maps to the middle of the
    // bound.
    return mScale == 0 ? mLocalBound.Center : mToLocal * (point - mPosition);
}

// A vertical ray that begins above the model. Smaller z are nearer to the camera.
static Ray FromAbove(const Vector2& point, const Vector3& model) { return {{point, model.z - 1000}, AXIS_Z}; }

std::optional<float> GfxMesh::FindTop(const Vector2& point) const {
    const Vector2 beside = abs(point - Vector2(mWorldBound.Center)) - Vector2(mWorldBound.Extents);
    // Positive means outside the world bound in x or y, which gives an answer before any box is
    // tested.
    if (!mRoot || std::max(beside.x, beside.y) > 0) return {};
    const Ray ray = FromAbove(point, mPosition);
    float nearest = std::numeric_limits<float>::max();
    for (const Placed& box : mPlaced) {
        float distance = 0;
        // Tests the box as if it lay at 0 along the axes. ToBox[2], the third column, is the z
        // axis after the same turn. Turning keeps lengths, so the distances of different boxes can
        // be compared.
        if (Bounds{{}, box.Extents}.Hit({box.ToBox * ray.Origin - box.Center, box.ToBox[2]}, distance))
            nearest = std::min(nearest, distance);
    }
    if (nearest == std::numeric_limits<float>::max()) return {};
    return ray.At(nearest).z;
}

float GfxMesh::GetTopZ(const Vector2& point) const {
    if (!mRoot) return 0;
    if (const std::optional<float> own = FindTop(point)) return *own;
    // Beside the boxes, the height comes from a plane that turns with the model, so points there
    // get a value too.
    const Ray ray = FromAbove(point, mPosition);
    const Vector3 top = mLocalBound.Center + Vector3(0, 0, mLocalBound.Extents.z);
    float distance = 0;
    (void)Plane::Through(mPosition + mRotation * top, mRotation * AXIS_Z).Hit(ray, distance);
    return ray.At(distance).z;
}

int GfxMesh::CountOf(LightZones zones) {
    if (zones == LightZones::WHOLE) return 1;
    return zones == LightZones::QUARTERS ? 4 : 2;
}

GfxMesh::Zone GfxMesh::SubBounds(LightZones zones, int index) const {
    Zone zone{mLocalBound.Center, mLocalBound.Extents};
    const auto halve = [](float& center, float& half, bool isSecond) {
        // Halves the size first, then moves the center by the new half: center 0 and half 4 become
        // half 2 at -2 or 2.
        center += (half /= 2) * (isSecond ? 1.0f : -1.0f);
    };
    if (zones == LightZones::SIDES || zones == LightZones::QUARTERS)
        halve(zone.Center.x, zone.Half.x, index >= CountOf(zones) / 2);
    if (zones == LightZones::ENDS || zones == LightZones::QUARTERS) halve(zone.Center.y, zone.Half.y, index % 2 == 1);
    return zone;
}

float GfxMesh::DistanceTo(const Zone& zone, const Vector3& point) {
    // Measured in x and y only, and 0 inside the zone. A point 4 and 5 away from the center of a
    // zone with halves of 1 gives (3, 4), so 5.
    return length(max(abs(Vector2(point) - zone.Center) - zone.Half, Vector2(0)));
}

int GfxMesh::GetPointDistanceZone(const Vector3& point, LightZones zones, std::span<float, 4> results) const {
    if (!mRoot) return 0;
    const Vector3 local = TransformPointToLocal(point);
    const int count = CountOf(zones);
    // Zones are in local units, so the scale turns the distance into world units. Entries from
    // count on aren't written.
    for (int i = 0; i < count; ++i) results[static_cast<size_t>(i)] = DistanceTo(SubBounds(zones, i), local) * mScale;
    return count;
}

// The line through `from` and `to` is treated as endless.
int GfxMesh::GetLineDistanceZone(
    const Vector3& from, const Vector3& to, LightZones zones, std::span<float, 4> results) const {
    if (!mRoot) return 0;
    const Vector2 start(TransformPointToLocal(from)), way = Vector2(TransformPointToLocal(to)) - start;
    // Without a direction there is no normal to compute. This also happens when both points differ
    // only in local z, or at scale 0.
    if (way == Vector2(0)) return GetPointDistanceZone(from, zones, results);
    const Vector2 normal = Normalized(Vector2(-way.y, way.x));
    const int count = CountOf(zones);
    for (int i = 0; i < count; ++i) {
        const Zone zone = SubBounds(zones, i);
        // The second dot is how far the zone reaches along the normal. A center 5 away from the
        // line with a reach of 2 gives 3; a line that crosses the zone gives 0.
        results[static_cast<size_t>(i)] =
            std::max(std::abs(dot(normal, zone.Center - start)) - dot(abs(normal), zone.Half), 0.0f) * mScale;
    }
    return count;
}

Vector4 GfxMesh::GetSHPosST() const {
    const Vector3& size = mLocalBound.Extents;
    // A half size of 2 gives the factor 0.125, which takes the full width of 4 to 0.5. A flat axis
    // gets 0 instead of a division by 0.
    return {
        size.x > 0 ? 0.25f / size.x : 0, size.y > 0 ? 0.25f / size.y : 0, mLocalBound.Center.x, mLocalBound.Center.y};
}

}  // namespace qd
