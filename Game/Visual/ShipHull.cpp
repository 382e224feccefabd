#include "Game/Visual/ShipHull.h"
#include "Game/Data/ShipPictureRules.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/SHSetup.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/MeshComponents.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Graphics/Screen.h"

namespace qd {

// ---- Loading ----

// Loads a hull such as "GameAssets/Ship/rebel_cruiser/hull_red". The file's name tells the model and the skin.
void ShipHull::Load(std::string_view url, Ref<LoadedCall> onLoaded, std::string_view skin) {
    const size_t name = url.rfind('/') + 1, ending = std::min(url.find('_', name), url.size());
    mFolder = url.substr(0, name);
    mEnding = url.substr(ending);
    mOnHullLoaded = std::move(onLoaded);
    if (mForm == Form::PICTURE) return AskForPictures();
    GfxMesh::Load(url, LoadedCall::Make<&ShipHull::OnHullLoaded>(this), skin);
}

void ShipHull::OnHullLoaded(Ref<GfxDisplay3D>) {
    mRenderer = Root() ? Root()->GetInSubtree<MeshRenderer>(Inactive::INCLUDE) : nullptr;
    Answer();
}

void ShipHull::Answer() {
    if (const Ref<LoadedCall> onLoaded = std::exchange(mOnHullLoaded, nullptr)) onLoaded->Process(this);
}

void ShipHull::AskForPictures() {
    if (std::exchange(mHasAsked, true)) return;
    AtlasLoader::Load(PictureName(), GfxTextureAtlas::LoadedCall::Make<&ShipHull::OnPicturesLoaded>(this));
}

std::string ShipHull::PictureName() const {
    const std::string_view folder = std::string_view(mFolder).substr(0, mFolder.size() - 1);
    return std::string(folder.substr(folder.rfind('/') + 1)) + mEnding;
}

void ShipHull::OnPicturesLoaded(Ref<GfxTextureAtlas> atlas) {
    if (IsDisposed() || !Viewport()) return;
    mPicture.Headings = atlas->GetInfo(PictureName());
    mSprites = &ShipSprites::Of(*Viewport(), atlas);
    mSprites->Add(mPicture);
    if (mForm == Form::PICTURE) {
        mIsPicture = true;
        Answer();
    }
}

void ShipHull::Leave() {
    if (mSprites) mSprites->Remove(mPicture);
    mSprites = nullptr;
}

void ShipHull::Dispose() {
    Leave();
    mOnHullLoaded = nullptr;
    GfxMesh::Dispose();
}

// ---- Picture or model ----

// Decides whether the hull is drawn as a picture or as a model. The model is shown until the pictures are loaded.
void ShipHull::ChooseForm(float scale) {
    // `LARGEST_PICTURE` is the length in pixels up to which a ship is drawn as a picture. `LENGTH` is the length of a
    // ship with the scale 1. A ship that is already a picture may be longer by the factor `SPARE`, so that ships near
    // the limit don't change all the time.
    constexpr float LARGEST_PICTURE = 100, LENGTH = 10, SPARE = 1.1f;
    const Camera* camera = mForm == Form::BY_SIZE && mRenderer ? Viewport()->RenderAction().GetCamera() : nullptr;
    if (!camera || !camera->IsOrthographic()) return;
    const float pixels = LENGTH * scale * camera->TargetSize().y / (2 * camera->Size());
    const bool isSmall = pixels < LARGEST_PICTURE * (mIsPicture ? SPARE : 1);
    if (isSmall == mIsPicture) return;
    if (isSmall) AskForPictures();
    if (isSmall && !mPicture.Headings) return;
    mRenderer->SetEnabled(!isSmall);
    mIsPicture = isSmall;
}

// ---- Place, values and light ----

Quaternion ShipHull::RotationFor(float degrees) {
    static const Quaternion TILTED = FromEuler({ShipPictureRules::TILT, 0, 0});
    return TILTED * FromEuler({0, 0, degrees + 90});
}

void ShipHull::Show(const Vector3& position, float degrees, float scale, const Color& tint) {
    static const Property TINT = "_MainTint";
    if (tint != std::exchange(mTint, tint)) SetMaterialValue(TINT, Vector4(tint));
    SetTransform(position, Vector3(scale), RotationFor(degrees));
}

void ShipHull::SetTransform(const Vector3& position, const Vector3& scale, const Quaternion& rotation) {
    ChooseForm(scale.x);
    GfxMesh::SetTransform(position, scale, rotation);
    const Vector3 bow = rotation * -AXIS_Y;
    mPicture.Place = position;
    mPicture.Scale = scale.x;
    mPicture.Degrees = glm::degrees(std::atan2(-bow.y / ShipPictureRules::FLATNESS, bow.x));
    mPicture.IsVisible = IsPicture() && Visible();
    if (mRenderer && !IsPicture() && Visible()) Screen::NeedSmoothing();
}

void ShipHull::SetVisible(bool value) {
    GfxMesh::SetVisible(value);
    mPicture.IsVisible = IsPicture() && value;
}

// Also changes the hull's picture if the property concerns the whole hull, such as its tint.
void ShipHull::SetMaterialValue(Property name, const ShaderValues::Value& value) {
    static const Property TINT = "_MainTint", HEALTH = "_Health", RIM = "_RimColor", DARKNESS = "_Darkenning";
    constexpr float BURNT = 0.5f, CLEAR = 0.5f;
    GfxMesh::SetMaterialValue(name, value);
    const Vector4* numbers = std::get_if<Vector4>(&value);
    if (numbers && name == TINT) mTint = Color(numbers->x, numbers->y, numbers->z);
    if (numbers && name == HEALTH) mShade = 1 - BURNT * (1 - numbers->w);
    if (const float* number = std::get_if<float>(&value); number && name == DARKNESS) mDarkness = *number;
    if (numbers && name == RIM) {
        mRim = Color(numbers->x, numbers->y, numbers->z);
        mPhase = numbers->w;
    }
    const auto part = [&](float own, float rim) {
        return own * mShade * (1 - mDarkness) * std::lerp(1.f, rim, mPhase);
    };
    mPicture.Tint = Color32(
        Color(part(mTint.r, mRim.r), part(mTint.g, mRim.g), part(mTint.b, mRim.b), 1 - CLEAR * mPhase));
}

void ShipHull::SetPhase(std::string_view look) {
    if (look.empty()) mPhase = 0;
    else AddPrimeShiftMeshMaterialOverrideComponent();
    SwapMaterial(look.empty() ? MeshMaterialOverrideComponent::DEFAULT : look);
}

static const SHCoefficients& LightOf(const CubeMap& surroundings) {
    static WeakRef<const CubeMap> known;  // the last result is kept, since all hulls reflect the same surroundings
    static SHCoefficients light;
    if (known.Get() != &surroundings) {
        known = &surroundings;
        light = ProjectCubeMap(surroundings);
    }
    return light;
}

void ShipHull::ReceiveLight(const SHCoefficients* around, const Ref<Texture>& mirrored) {
    static const Property SURROUNDINGS = "_Cube";
    if (IsPicture() || !mRenderer || !mRenderer->OwnMaterial()) return;
    const Ref<Material>& material = mRenderer->OwnMaterial();
    if (mirrored) material->Set(SURROUNDINGS, mirrored);
    const Ref<Texture> seen = around ? nullptr : material->GetTexture(SURROUNDINGS);
    if (const auto* cube = dynamic_cast<const CubeMap*>(seen.Get())) around = &LightOf(*cube);
    FxManager::Inst().Lighting.AddSHMaterialTarget(
        {.Model = this, .Materials = std::span(&material, 1), .Environment = around});
}

}  // namespace qd
