#include "Game/UIControllers/Common/PreviewShip.h"
#include "Game/Entity/Combat/MegaShip.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/GfxMesh.h"
#include "Lib/Engine/Graphics/GfxMeshBuilder.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(PreviewShip)
DESCRIBE(ContextPreviewShip)

// All models are in the same scene, so far apart (`APART`) that no camera sees two of them.
static constexpr int LAYER = 29;
static constexpr float APART = 4000;
static std::vector<const PreviewShip*> sStages;

static Quaternion TurnOf(float yaw, float pitch) {
    return AngleAxis(180 - pitch, AXIS_X) * AngleAxis(90 - yaw, AXIS_Z);
}

// ---- Loading the model ----

void PreviewShip::Load(std::string_view ship, std::string_view skin) {
    if (ship == mShip && skin == mSkin) return;
    mShip = ship;
    mSkin = skin;
    SafeDispose(mModel);
    mIsLoaded = false;
    mPlaces.clear();
    mNozzles.clear();
    mArcs.clear();
    // removes the flames of the previous ship
    if (mFlames) SpriteWriter writer(*mFlames);
    if (mShip.empty()) return SetLoading(false);
    const RealtimeParameters<VisualParams> params("GameAssets/" + mShip + "/params");
    const std::string_view model = params.Data()
        ? params.Data()->GetState(VisualParams::STATE_NORMAL, skin).value_or("")
        : "";
    SetLoading(!model.empty());
    if (model.empty()) return;
    mSlotBox = {};
    for (const Dummy& dummy : params.Data()->Dummies) {
        mSlotBox.Add(Bounds{dummy.Position, Vector3(dummy.Radius)});
        if (dummy.Name.starts_with("exhaust")) mNozzles.push_back({dummy.Position, dummy.Radius});
        else mPlaces.emplace_back(dummy.Name, dummy.Position);
    }
    const auto isOf = [this](std::string_view faction) { return mShip.find(faction) != mShip.npos; };
    mFlameColor = Color32{255, 154, 64};
    if (isOf("ivra")) mFlameColor = Color32{80, 184, 255};
    else if (isOf("alien")) mFlameColor = Color32{128, 240, 64};
    MakeStage();
    mModel = New<GfxMesh>();
    mModel->SetCustomParent(mStage.Get());
    mModel->SetCustomLayer(LAYER);
    mModel->SetIsInPreview(true);
    mModel->SetPieces(MegaShip::BuildMesh(*params.Data()));
    mModel->Load(model, GfxMesh::LoadedCall::Make<&PreviewShip::OnLoaded>(this), skin);
}

void PreviewShip::OnLoaded(Ref<GfxDisplay3D> model) {
    SetLoading(false);
    mIsLoaded = true;
    const Bounds bounds = model->GetLocalBound();
    constexpr float FLAMES = 0.12f;  // the length of the flames, as a fraction of the ship's length
    mMiddle = bounds.Center + Vector3(0, mNozzles.empty() ? 0 : bounds.Extents.y * FLAMES, 0);
    Measure(*model->Root());
    mYaw = mSwingFrom = m_Yaw;
    mPitch = m_Pitch;
}

void PreviewShip::Measure(const SceneObject& model) {
    constexpr int SIDES = 8;
    std::array<Quaternion, SIDES> turns;
    for (int i = 0; i < SIDES; ++i)
        turns[static_cast<size_t>(i)] = TurnOf(m_Yaw
                + (m_Swing > 0 ? m_Swing * (static_cast<float>(i) * 2 / (SIDES - 1) - 1)
                               : 360.0f / SIDES * static_cast<float>(i)),
            m_Pitch);
    mReach = Vector2(0.001f);
    for (const MeshRenderer* part : model.GetAllInSubtree<MeshRenderer>(Inactive::INCLUDE))
        if (part->GetMesh())
            for (const ModelVertex& vertex : part->GetMesh()->Vertices<ModelVertex>())
                for (const Quaternion& turn : turns)
                    mReach = glm::max(mReach, glm::abs(Vector2(turn * (vertex.Position - mMiddle))));
}

void PreviewShip::MakeStage() {
    if (mStage) return;
    const auto free = std::ranges::find(sStages, nullptr);
    const auto index = free - sStages.begin();
    if (free == sStages.end()) sStages.push_back(this);
    else *free = this;
    mStage = New<SceneObject>("PreviewShip");
    mStage->SetLayer(LAYER);
    mStage->SetPosition({APART * static_cast<float>(index + 1), 0, 0});
    mCamera = &New<SceneObject>("Camera", mStage.Get())->Add<Camera>();
    mCamera->Object().SetLocalPosition({0, 0, 0});
    mCamera->SetNearAndFar(-1500, 1500);
    mCamera->SetMirrored(true);
    mCamera->SetLayers({1u << LAYER});
    mCamera->SetBackground(Color::CLEAR);
    mCamera->SetDepth(-100);
    mCamera->OnAfterDraw.Add<&PreviewShip::ResponseOnDrawn>(this);
    (void)FitTexture();
    const Ref<SceneObject> sun = New<SceneObject>("Sun", mStage.Get());
    sun->SetRotation(LookRotation({0.66f, 0.7f, 0.2f}));  // the direction of light for which hulls are made
    auto& light = sun->Add<DirectionalLight>();
    light.SetColor({3.5f, 3.1f, 2.6f});
    light.SetLayers({1u << LAYER});
    mFlames = New<Mesh>();
    const Ref<Material> look = New<Material>("Particle");
    look->Set("_MainTex", m_Flame);
    look->Set("_ZTest", 4);
    look->SetQueue(1);
    const Ref<Material> glow = New<Material>("VertexColor");
    glow->Set("_ZTest", 8);  // draws the light over the hull
    glow->SetQueue(1);
    mArcLight = New<Mesh>();
    const auto add = [&](const char* name, const Ref<Mesh>& mesh, const Ref<Material>& material) {
        auto& part = New<SceneObject>(name, mStage.Get())->Add<MeshRenderer>();
        part.SetMesh(mesh);
        part.SetMaterial(material);
    };
    add("Flames", mFlames, look);
    add("FireArcs", mArcLight, glow);
}

bool PreviewShip::FitTexture() {
    constexpr int MAX_PIXELS = 2048;
    const float pixels = 1 / InterfaceRoot::CurrentUnitsPerPixel();
    const auto side = [&](int units) {
        return std::clamp(ToInt(std::ceil(static_cast<float>(units) * pixels)), 1, MAX_PIXELS);
    };
    const int width = side(m_Picture->Width()), height = side(m_Picture->Height());
    if (!mTexture) {
        mTexture = New<RenderTexture>(1, 1, DepthBuffer::MADE, "PreviewShip");
        mTexture->SetSmoothing(4);
        mTexture->Resize(width, height);  // called last, so that the texture's memory is allocated only once
        mCamera->SetTarget(mTexture);
        m_Picture->SetTexture(mTexture);
    } else if (mTexture->Width() == width && mTexture->Height() == height) return false;
    else mTexture->Resize(width, height);
    mCamera->SetSize(static_cast<float>(m_Picture->Height()) / 2);
    return true;
}

void PreviewShip::OnEnabled() {
    ZelBehaviour::OnEnabled();
    if (mStage) mStage->SetActive(true);
    else if (!m_Ship.empty()) Load(m_Ship);
}

void PreviewShip::OnDisabled() {
    if (mStage) mStage->SetActive(false);
    // many dialogs with such a picture stay loaded while they are closed
    if (mTexture) mTexture->Release();
    mDrawn = nullptr;
    mIsPressed = false;
    ZelBehaviour::OnDisabled();
}

void PreviewShip::OnZelDestroy() {
    SafeDispose(mModel);
    SafeDispose(mStage);
    std::ranges::replace(sStages, this, nullptr);
    ZelBehaviour::OnZelDestroy();
}

// ---- Turning the ship ----

void PreviewShip::OnPress(bool isDown) {
    mIsPressed = isDown;
    if (isDown) mSpeed = 0;
}

void PreviewShip::OnDrag() {
    // `DEGREES`: how far the ship turns if the finger moves by one unit of the interface. `FOLLOWS`: how much each
    // movement counts for the speed that the ship has after the drag.
    constexpr float FOLLOWS = 0.67f, DEGREES = 0.35f;
    const Vector2 way = Pointer::Shared().Movement() * InterfaceRoot::CurrentUnitsPerPixel() * DEGREES;
    mYaw -= way.x;
    mPitch = std::clamp(mPitch + way.y, m_PitchMin, m_PitchMax);
    mSpeed = glm::mix(mSpeed, mSpeed - way.x * m_Momentum, FOLLOWS);
}

float PreviewShip::Dampen(float dt) {
    // After a drag the ship keeps turning, but more and more slowly. `KEEPS` is the part of its speed that is left
    // after a millisecond.
    constexpr float KEEPS = 1 - 0.009f, WAY = 0.06f;
    const float kept = std::pow(KEEPS, std::round(std::min(dt, 1.0f) * 1000));
    const float way = mSpeed * (kept - 1) / std::log(KEEPS) * WAY;
    mSpeed *= kept;
    return way;
}

void PreviewShip::OnFrame() {
    const float dt = TimeManager::GetDt();
    if (!mIsLoaded) return;
    const float way = Dampen(dt), least = m_TurnSpeed * dt;
    if (mIsPressed) return;
    if (std::abs(way) > 0.001f) mDirection = way < 0 ? -1.0f : 1.0f;
    // from now on the ship swings around the direction to which the player has turned it
    if (std::abs(way) >= least) mSwingFrom = mYaw;
    else if (m_Swing > 0 && (mYaw - mSwingFrom) * mDirection > m_Swing) mDirection = -mDirection;
    mYaw += std::abs(way) < least ? least * mDirection : way;
}

// Draws the picture again only when the ship's outline has moved by a pixel.
void PreviewShip::OnLateFrame() {
    if (!mStage) return;
    const bool isResized = FitTexture();
    const Vector2 area = Object().Get<InterfaceElement>()->LocalRect().Size();
    const float pixel = glm::degrees(2 / std::max(static_cast<float>(mTexture->Width()), 1.0f)),
                turned = std::abs(mYaw - mDrawnYaw) + std::abs(mPitch - mDrawnPitch);
    const bool isDue = isResized || turned >= pixel || mModel.Get() != mDrawn.Get() || !mIsLoaded;
    mCamera->SetEnabled(isDue);
    if (!isDue || !mIsLoaded) return;
    mDrawn = nullptr;
    mDrawnYaw = mYaw;
    mDrawnPitch = mPitch;
    const Quaternion turn = TurnOf(mYaw, mPitch);
    mScale = std::min(area.x / mReach.x, area.y / mReach.y) / 2 * m_Fills;
    // in the middle of this component's area, even if `m_Picture` is a little beside it
    const Vector3 place = m_Picture->Object().LocalPosition();
    mModel->SetTransform(turn * mMiddle * -mScale + Vector3(-place.x, place.y, 0), Vector3(mScale), turn);
    DrawFlames();
    DrawFireArcs();
}

void PreviewShip::ResponseOnDrawn() { mDrawn = mIsLoaded ? mModel.Get() : nullptr; }

void PreviewShip::DrawFlames() {
    const SceneObject* root = mModel->Root();
    if (!root || !mFlames) return;
    SpriteWriter writer(*mFlames);
    const Vector2 aft = Vector2(root->DirectionToWorld(AXIS_Y)), way = Normalized(aft), aside(-way.y, way.x);
    for (size_t i = 0; i < mNozzles.size(); ++i) {
        const auto& [place, radius] = mNozzles[i];
        const float flicker = 1 + 0.08f * std::sin(mYaw * 57 + static_cast<float>(i) * 2);
        const float length = radius * mScale * 4.2f * std::max(glm::length(aft), 0.35f) * flicker,
                    half = radius * mScale * 1.4f;
        const Vector3 mouth = root->ToWorld(place) - mStage->Position();
        SpriteVertex corners[4];
        for (int corner = 0; corner < 4; ++corner) {
            const Vector2 point = Vector2(mouth) + aside * (corner % 2 ? half : -half)
                + way * (corner < 2 ? length : -length * 0.05f);
            corners[corner] = {{point, mouth.z}, {corner % 2, corner / 2}, mFlameColor};
        }
        writer.Add(corners);
    }
}

void PreviewShip::ShowFireArcs(std::string_view slotId, std::vector<FireArc::Weapon> arcs) {
    if (arcs.empty() && mArcs.empty()) return;
    mArcSlot = slotId;
    mArcs = std::move(arcs);
    mDrawn = nullptr;  // null makes `OnLateFrame` draw the picture again
}

// Draws the area that the weapon can reach, as a flat light around the ship.
void PreviewShip::DrawFireArcs() {
    // The light of a weapon with the range `SHOWN_RANGE` is about as long as half of the ship.
    constexpr float SHOWN_RANGE = 1000, USUAL_RANGE = 600, STEP = 5, EDGE = 0.015f, FADES = 90;
    constexpr int RINGS = 6;
    constexpr Color32 INNER{76, 196, 242, 96}, OUTER{76, 196, 242, 44}, LINE{150, 226, 255, 170};
    const SceneObject* root = mModel->Root();
    if (!root || !mArcLight) return;
    SpriteWriter writer(*mArcLight);
    if (mArcs.empty()) return;
    const Vector3 place = PointOf(mArcSlot);
    const float reach = std::max(mSlotBox.Extents.x, mSlotBox.Extents.y) * 1.3f;
    const Vector2 half = Vector2(m_Picture->Width(), m_Picture->Height()) * 0.5f;
    const auto at = [&](float degrees, float distance, Color32 color) {
        const float angle = glm::radians(degrees);  // 0 is the bow, 90 is starboard
        const Vector3 point = root->ToWorld(place + Vector3(-std::sin(angle), -std::cos(angle), 0) * distance)
            - mStage->Position();
        const Vector2 room = half - glm::abs(Vector2(point));
        color.a = static_cast<uint8_t>(
            static_cast<float>(color.a) * std::clamp(std::min(room.x, room.y) / FADES, 0.0f, 1.0f));
        return SpriteVertex{point, {}, color};
    };
    for (const FireArc::Weapon& arc : mArcs) {
        const float outer = (arc.RangeMax > 0 ? arc.RangeMax : USUAL_RANGE) / SHOWN_RANGE * reach,
                    inner = arc.RangeMin / SHOWN_RANGE * reach, edge = reach * EDGE;
        const int steps = std::max(ToInt(std::ceil(arc.Arc / STEP)), 1);
        const float first = arc.Direction - arc.Arc / 2, step = arc.Arc / static_cast<float>(steps);
        const auto band = [&](float from, float to, float near, float far, Color32 nearColor, Color32 farColor,
                              int rings) {
            const auto on = [&](float degrees, int ring) {
                const float way = static_cast<float>(ring) / static_cast<float>(rings);
                return at(degrees, glm::mix(near, far, way), Mix(nearColor, farColor, way));
            };
            for (int ring = 0; ring < rings; ++ring)
                writer.Add({on(from, ring), on(to, ring), on(from, ring + 1), on(to, ring + 1)});
        };
        for (int i = 0; i < steps; ++i) {
            const float from = first + step * static_cast<float>(i);
            band(from, from + step, inner, outer - edge, INNER, OUTER, RINGS);
            band(from, from + step, outer - edge, outer, LINE, LINE, 1);
        }
        if (arc.Arc >= 360) continue;
        constexpr float SIDE = 1.2f;
        band(first, first + SIDE, inner, outer, INNER, LINE, RINGS);
        band(first + arc.Arc - SIDE, first + arc.Arc, inner, outer, INNER, LINE, RINGS);
    }
}

// The model has a place for each turret. Other parts are placed where the hull has room.
Vector3 PreviewShip::PointOf(std::string_view slotId) const {
    const size_t divider = std::min(slotId.find('_'), slotId.size());
    int number = 0;
    (void)FromText(slotId.substr(std::min(divider + 1, slotId.size())), number);
    const std::string name = std::string(slotId.substr(0, divider)) + "_" + ToText(number);
    const auto place = std::ranges::find(mPlaces, name, &std::pair<std::string, Vector3>::first);
    if (place != mPlaces.end()) return place->second;
    constexpr Vector2 FREE[] = {{0, 0.1f}, {0.25f, 0.45f}, {-0.25f, 0.45f}, {0.12f, -0.45f}, {-0.12f, -0.45f},
        {0.3f, 0}, {-0.3f, 0}, {0, 0.7f}};
    int kind = number;
    for (const char letter : slotId.substr(0, divider)) kind = kind * 3 + letter;
    return mSlotBox.Center
        + mSlotBox.Extents * Vector3(FREE[static_cast<size_t>(std::abs(kind)) % std::size(FREE)], 0.5f);
}

std::optional<Vector3> PreviewShip::PlaceOf(std::string_view slotId) const {
    const SceneObject* root = mIsLoaded && mModel ? mModel->Root() : nullptr;
    if (!root) return std::nullopt;
    const Vector3 seen = root->ToWorld(PointOf(slotId)) - mStage->Position();
    return m_Picture->Object().ToWorld({seen.x, -seen.y, 0});
}

Vector2 PreviewShip::InitialSlotPlace(std::string_view slotId) const {
    const Vector3 seen = TurnOf(m_Yaw, m_Pitch) * (PointOf(slotId) - mSlotBox.Center);
    return Vector2(seen.x, -seen.y) / std::max({mSlotBox.Extents.x, mSlotBox.Extents.y, 0.001f});
}

}  // namespace qd
