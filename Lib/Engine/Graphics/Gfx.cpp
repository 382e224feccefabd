/*
 * Runs the frame and keeps the shared graphics objects: render actions, viewports, materials and
 * atlases, each found by name. Render updates the layers, informs the listeners of
 * AfterLayerUpdate, moves the effects on and then lets the render actions draw in their order.
 * Viewports and actions register themselves and have to deregister, since the lists only hold
 * pointers. Atlases and batching materials are held weakly, so they live only as long as someone
 * uses them, while material templates stay.
 */
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Graphics/DisplayParams.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Scene/World.h"

namespace qd {

void Gfx::Init() {
    // The flag makes repeated calls harmless, and DeInit clears it so that Init can run again.
    if (std::exchange(mIsInitialised, true)) return;
    Graphics::EnableKeyword("USE_ALPHA_TEXTURES");
}

void Gfx::DeInit() {
    if (!std::exchange(mIsInitialised, false)) return;
    // The effects go first, while the viewports are still registered and the atlases loaded.
    FxManager::Inst().Reset();
    mViewports.clear();
    UnloadTextures();
}

void Gfx::Dispose() {
    DeInit();
    Singleton::Dispose();
}

void Gfx::Render(float dt) {
    ++mFrameIndex;
    if (mRenderActionsObject && !mRenderActionsObject->IsActive()) mRenderActionsObject->SetActive(true);
    UpdateLayers();
    AfterLayerUpdate.Raise();
    FxManager::Inst().Update(dt);
    // Counts with an index, since an action that registers another while drawing may move the
    // vector and invalidate iterators.
    for (size_t i = 0; i < mRenderActions.size(); ++i) mRenderActions[i]->Render(dt);
}

// ---- Passes ----

void Gfx::RegisterRenderAction(GfxRenderAction& action) {
    const bool isNew = std::ranges::find(mRenderActions, &action) == mRenderActions.end();
    DebugUtils::Assert(isNew, "RegisterRenderAction: Unable to find item");
    if (isNew) mRenderActions.push_back(&action);
    // Stable, so actions of equal order keep their sequence. It also runs for an action already in
    // the list, which picks up a changed order.
    std::ranges::stable_sort(mRenderActions, {}, &GfxRenderAction::Order);
}

void Gfx::DeRegisterRenderAction(GfxRenderAction& action) {
    DebugUtils::Assert(
        std::ranges::find(mRenderActions, &action) != mRenderActions.end(), "DeRegisterRenderAction: not ok");
    ForgetRenderAction(action);
}

// Compares addresses only and accepts an action that isn't in the list, unlike
// DeRegisterRenderAction.
void Gfx::ForgetRenderAction(const GfxRenderAction& action) { std::erase(mRenderActions, &action); }

GfxRenderAction* Gfx::GetRenderAction(std::string_view name) const {
    const auto found = std::ranges::find(mRenderActions, name, &GfxRenderAction::Name);
    return found == mRenderActions.end() ? nullptr : *found;
}

void Gfx::ForceViewportRefresh() {
    for (GfxRenderAction* action : mRenderActions) action->ForceViewportRefresh();
}

SceneObject& Gfx::RenderActionsObject() {
    constexpr std::string_view NAME = "RenderActions";
    // Looks in the world first, so that an object already there is used instead of a second one.
    if (!mRenderActionsObject) mRenderActionsObject = World::Current().Find(NAME);
    if (!mRenderActionsObject) mRenderActionsObject = New<SceneObject>(NAME);
    return *mRenderActionsObject;
}

// ---- Viewports ----

void Gfx::RegisterViewport(GfxViewport& viewport) {
    const bool isNew = mViewports.try_emplace(viewport.Name(), &viewport).second;
    DebugUtils::Assert(isNew, "Viewport is already registered: ", viewport.Name());
    // The first viewport keeps the name.
    if (!isNew) throw Error("there are two viewports of the name " + viewport.Name());
}

void Gfx::DeRegisterViewport(const GfxViewport& viewport) {
    const auto found = mViewports.find(viewport.Name());
    // The pointer is compared too, so a viewport that was refused for its name can't remove the
    // one that holds it.
    if (found != mViewports.end() && found->second == &viewport) mViewports.erase(found);
}

GfxViewport* Gfx::GetViewport(std::string_view name) const {
    const auto found = mViewports.find(name);
    return found == mViewports.end() ? nullptr : found->second;
}

// ---- Materials ----

Ref<Material> Gfx::GetMaterialTemplate(std::string_view name) {
    Ref<Material>& known = mMaterialTemplates[std::string(name)];
    if (known) return known;
    // "ships/hull" is loaded from "GameAssets/ships/hull.mat"; if that fails, a new material is
    // made from "hull". Either one is remembered, so the file isn't tried again.
    const std::string url = "GameAssets/" + std::string(name) + ".mat";
    if (DataManager::Inst().FileExists(url))
        known = dynamic_cast<Material*>(DataManager::Inst().LoadFromResourcesImmediately(url).Get());
    if (!known) known = New<Material>(name.substr(name.rfind('/') + 1));
    DebugUtils::Assert(known->GetShader() != nullptr, "There is no material template ", name);
    return known;
}

Ref<Material> Gfx::GetDynamicBatchingMaterial(std::string_view id, const Material& original) {
    WeakRef<Material>& known = mDynamicBatchingMaterials[std::string(id)];
    // While a copy is alive, everyone with this id shares it, and `original` is ignored.
    if (Ref<Material> held = known.Hold()) return held;
    // `made` keeps the copy alive until the caller has it, since the map doesn't.
    Ref<Material> made = original.Clone();
    known = made;
    return made;
}

// ---- Atlases ----

// Returns the name of the atlas: "ships" for "ships:glow".
static std::string_view AtlasKey(std::string_view name) { return name.substr(0, name.find(':', 1)); }

Ref<GfxTextureAtlas> Gfx::FindTextureAtlas(std::string_view name) {
    // AtlasKey looks for the colon from the second character on, so a leading colon stays part of
    // the name.
    const auto found = mTextureAtlases.find(AtlasKey(name));
    if (found == mTextureAtlases.end()) return nullptr;
    Ref<GfxTextureAtlas> atlas = found->second.Hold();
    // The last user has let go of the atlas, so its entry is removed.
    if (!atlas) mTextureAtlases.erase(found);
    return atlas;
}

Ref<GfxTextureAtlas> Gfx::GetTextureAtlas(std::string_view name, const Ref<const AtlasFrameParams>& params) {
    // An atlas that is still alive is returned as it is; `params` only matters for a new one.
    Ref<GfxTextureAtlas> atlas = FindTextureAtlas(name);
    if (atlas) return atlas;
    const std::string key(AtlasKey(name));
    atlas = New<GfxTextureAtlas>(key, params);
    mTextureAtlases.insert_or_assign(key, atlas);
    return atlas;
}

void Gfx::UnloadTextures() {
    // Empties the atlases that are still in use but keeps their entries, so later searches find
    // the same objects.
    for (const auto& [name, held] : mTextureAtlases)
        if (const Ref<GfxTextureAtlas> atlas = held.Hold()) atlas->Unload();
}

// ---- Texts ----

Ref<GfxText> Gfx::CreateText(float fontSize, std::string_view viewport) {
    return New<GfxText>(fontSize * GfxQualitySettings::Inst().FontSizeMultiplier, viewport);
}

Ref<GfxText> Gfx::CreateText(const TextParamsData& params) {
    constexpr int ALIGNMENTS[] = {GfxText::AlignLeft, GfxText::AlignRight, GfxText::AlignCenter};
    // Goes through the other CreateText, so the font size multiplier applies here as well.
    Ref<GfxText> text = CreateText(static_cast<float>(params.FontSize), params.Viewport);
    text->SetText(params.Text);
    text->SetColor(params.Color);
    text->SetSize(params.AreaSize);
    // A negative value becomes huge as size_t, so one comparison covers both ends. Unknown values
    // leave the alignment of the new text alone.
    if (const auto alignment = static_cast<size_t>(params.Alignment); alignment < std::size(ALIGNMENTS))
        text->SetAlignment(ALIGNMENTS[alignment]);
    return text;
}

// ---- The screen ----

int Gfx::RenderWidth() { return Screen::Width(); }

int Gfx::RenderHeight() { return Screen::Height(); }

}  // namespace qd
