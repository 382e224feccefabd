#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/Fx/FxDescr.h"
#include "Lib/Engine/Graphics/Fx/FxSpriteAtlasInstance.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"

namespace qd {

// The folder with the atlases of all effects. Old names of effects begin with this folder, and `GetDescr` removes it.
static constexpr std::string_view OLD_FX_SYSTEM_DIR = "fxsystem";

struct FxManager::ImpactParams : ZelObject {
    const RealtimeParameters<ObstacleImpactParams> Record{"GameAssets/FX/Params/ObstacleImpactFXData"};
};

const ObstacleImpactParams* FxManager::ObsImpactParams() {
    if (!mImpactParams) mImpactParams = New<ImpactParams>();
    return mImpactParams->Record.Data();
}

void FxManager::SetLensFlareCamera(Camera* camera) { mCamera = camera; }

void FxManager::Dispose() {
    Reset();
    SafeDispose(mSceneObjects);
    Singleton::Dispose();
}

SceneObjectPool& FxManager::SceneObjects() {
    if (!mSceneObjects)
        mSceneObjects = New<SceneObjectPool>("FxManager.SceneObjects", &Gfx::Inst().RenderActionsObject());
    return *mSceneObjects;
}

// ---- Making and ending effects ----

Ref<FxDescr> FxManager::GetDescr(std::string_view effect) {
    if (effect.empty()) return nullptr;
    const auto known = mDescrs.find(effect);
    if (known != mDescrs.end()) return known->second;
    const std::string_view name = effect.starts_with(OLD_FX_SYSTEM_DIR)
        ? effect.substr(std::min(OLD_FX_SYSTEM_DIR.size() + 1, effect.size()))
        : effect;
    const RealtimeParameters<FxParams> record("GameAssets/FX/" + std::string(name));
    Ref<FxDescr> made = record.Data() ? New<FxDescr>(record) : nullptr;
    if (!made) log.Remote("GAME.FXSystem.MissingDescr", "Missing FX params: '", effect, "'");
    return mDescrs.insert_or_assign(std::string(effect), made).first->second;
}

FxHandle FxManager::CreateFxObject(std::string_view effect, const Vector2& position, int flags) {
    return CreateFxObject(GetDescr(effect), position, flags);
}

FxHandle FxManager::CreateFxObject(const Ref<FxDescr>& descr, const Vector2& position, int flags) {
    if (!descr) return {};
    FxObject& object = GetUnusedFxObject(descr);
    object.Flags |= flags;
    object.SetPosition(position);
    object.SetLiveTime(descr->Params().EventsTime);
    return FxHandle(object);
}

FxObject& FxManager::GetUnusedFxObject(Ref<FxDescr> descr) {
    if (mFreeObjects.empty()) mFreeObjects.push_back(New<FxObject>());
    mObjects.push_back(std::move(mFreeObjects.back()));
    mFreeObjects.pop_back();
    mObjects.back()->Reset(std::move(descr), mInternalIndexFree++);
    return *mObjects.back();
}

void FxManager::Free(const Ref<FxObject>& object) {
    object->Dispose();
    mFreeObjectsThisFrame.push_back(object);
}

void FxManager::DestroyShortLiveObjects() {
    constexpr float LONG = 1000;  // in seconds
    for (const Ref<FxObject>& object : mObjects)
        if (object->TotalLiveTime < LONG) object->Flags |= FxObject::Dead;
}

void FxManager::Reset() {
    ++mResets;
    for (const Ref<FxObject>& object : std::exchange(mObjects, {})) object->Dispose();
    mFreeObjects.clear();
    mFreeObjectsThisFrame.clear();
    mDescrs.clear();
    mBatches.clear();
    Lighting.Reset();
    SafeDispose(mSceneObjects);
    mIso = nullptr;
    mCamera = nullptr;
    ScreenCenterInWorld = {};
    CameraShakeCallbackFunction.Clear();
    Time = 0;
    mFramesToNewTrailQuad = 0;
    mCrowdScale = 1;
}

// ---- Pictures ----

FxManager::Found FxManager::FindAtlas(std::string_view picture) {
    const std::string url = AtlasLoader::AtlasOf(picture);
    if (url.find(OLD_FX_SYSTEM_DIR) == url.npos) return {};
    const auto [known, isNew] = mTextureAtlases.try_emplace(url);
    if (isNew) AtlasLoader::Load(picture, GfxTextureAtlas::LoadedCall::Make<&FxManager::OnAtlasLoaded>(this, url));
    return {known->second, !known->second};
}

void FxManager::OnAtlasLoaded(Ref<GfxTextureAtlas> atlas, std::string_view url) {
    mTextureAtlases.insert_or_assign(std::string(url), std::move(atlas));
}

void FxManager::Show(const Ref<FxSpriteAtlasInstance>& batch) {
    if (std::ranges::find(mBatches, batch) == mBatches.end()) mBatches.push_back(batch);
}

// ---- Updating all effects ----

bool FxManager::Shows(GfxQuality::Level level) const {
    const GfxQuality::Level quality = GfxQualitySettings::Inst().FxEvents;
    return level == GfxQuality::Level::LowOnly ? quality == GfxQuality::Level::Low : level <= quality;
}

// Effects are spread all over the memory, which makes updates slow. This loads the next ones into the processor's cache
// while the current one is updated.
static void PrefetchIntoCache(const std::vector<Ref<FxObject>>& objects, size_t current) {
    constexpr size_t OBJECTS_AHEAD = 4, CACHE_LINE = 64;
    const auto fetch = [](const void* from, const void* to) {
        for (auto* line = static_cast<const char*>(from); line < to; line += CACHE_LINE) __builtin_prefetch(line);
    };
    if (current + 2 * OBJECTS_AHEAD < objects.size()) {
        const FxObject* object = &*objects[current + 2 * OBJECTS_AHEAD];
        fetch(object, object + 1);
    }
    if (current + OBJECTS_AHEAD < objects.size()) {
        const std::vector<FxSprite>& sprites = objects[current + OBJECTS_AHEAD]->Sprites;
        fetch(sprites.data(), sprites.data() + sprites.size());
    }
}

void FxManager::Update(float dt) {
    dt *= TimeManager::TimeScale;
    Time += dt;
    ShouldCreateNewTrailQuad = false;
    if (dt >= 0.00001f && ++mFramesToNewTrailQuad >= GfxQualitySettings::Inst().NewTrailQuadRate) {
        mFramesToNewTrailQuad = 0;
        ShouldCreateNewTrailQuad = true;
    }
    UpdateLensFlareData();

    const uint32_t resets = mResets;
    size_t kept = 0;
    for (size_t i = 0; i < mObjects.size(); ++i) {  // by index, since effects may create other effects
        PrefetchIntoCache(mObjects, i);
        FxObject& object = *mObjects[i];
        object.Update(dt);
        if (resets != mResets) return;  // all effects have been ended meanwhile
        if (object.Flags & FxObject::Dead) Free(mObjects[i]);
        else if (kept++ != i) std::swap(mObjects[kept - 1], mObjects[i]);
    }
    mObjects.resize(kept);
    Lighting.Update(dt);
    Draw();
    UpdateCrowdScale(dt);
    for (Ref<FxObject>& object : mFreeObjectsThisFrame) mFreeObjects.push_back(std::move(object));
    mFreeObjectsThisFrame.clear();
}

void FxManager::UpdateLensFlareData() {
    const Camera* main = Camera::Main();
    if (!mCamera || !main) return;
    ScreenCenterInWorld = Vector2(mCamera->ViewportToWorld({0.5f, 0.5f, 0}));
    const float height = 2 * main->Size();
    InvCameraView = {2 / height, 2 / (height * Screen::Width() / Screen::Height())};
}

void FxManager::Draw() {
    std::erase_if(mBatches, [](const Ref<FxSpriteAtlasInstance>& batch) { return batch->IsDisposed(); });
    for (const Ref<FxSpriteAtlasInstance>& batch : mBatches) batch->Begin();
    for (size_t i = 0; i < mObjects.size(); ++i) {
        PrefetchIntoCache(mObjects, i);
        mObjects[i]->Draw(Time);
    }
    for (const Ref<FxSpriteAtlasInstance>& batch : mBatches) batch->End();
}

// Effects are drawn smaller if there are many. `mCrowdScale` changes slowly, so their size doesn't jump.
void FxManager::UpdateCrowdScale(float dt) {
    constexpr float SPRITES_WITH_ROOM = 600, SPEED = 1;  // `SPEED` is per second
    size_t count = 0;
    for (const Ref<FxSpriteAtlasInstance>& batch : mBatches) count += batch->CountInView();
    const float room = std::min(SPRITES_WITH_ROOM / static_cast<float>(std::max<size_t>(count, 1)), 1.0f);
    mCrowdScale += std::clamp(room - mCrowdScale, -SPEED * dt, SPEED * dt);
}

void FxManager::LogCurrentUse() const {
    std::map<std::string, int> objects, sprites;
    for (const Ref<FxObject>& object : mObjects) {
        ++objects[object->Params() ? object->Params()->Name : "<Dynamic>"];
        for (const FxSprite& sprite : object->Sprites) ++sprites[sprite.Event->Params->Url];
    }
    const auto list = [](std::string_view title, const std::map<std::string, int>& counts) {
        std::vector<std::pair<int, std::string>> rows;
        for (const auto& [name, count] : counts) rows.emplace_back(-count, name);
        std::ranges::sort(rows);
        log.Info(title);
        for (const auto& [count, name] : rows) log.Info(-count, "  ", name);
    };
    list("=== FxObjects ===", objects);
    list("=== FxSprites ===", sprites);
}

}  // namespace qd
