#include "Game/Entity/Meta/MetaObject.h"
#include "Game/Controllers/Meta/MetaObjectController.h"
#include "Game/Data/MapObjectParams.h"
#include "Game/Data/MapViewParams.h"
#include "Game/Doors/Hud.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Platform/Base/Random.h"

namespace qd {

void MetaObject::Init() {
    mLabel = New<MapLabel>(mView->Labels());
    if (!Loop().empty()) mLoop = New<MapSoundLoop>(Loop());
    ControlledEntity::Init();
    RefreshLabel();
}

void MetaObject::Dispose() {
    SafeDispose(mLabel);
    SafeDispose(mRing);
    SafeDispose(mLoop);
    for (FxHandle& effect : mEffects) effect.End();
    ControlledEntity::Dispose();
}

// ---- The object's controller ----

void MetaObject::SetController(ObjectController* controller) {
    ControlledEntity::SetController(controller);
    mShown = dynamic_cast<MetaObjectController*>(controller);
}

void MetaObject::RegisterForControllerEvents() {
    ControlledEntity::RegisterForControllerEvents();
    if (!mShown) return;
    mShown->OnPosChanged.Add<&MetaObject::OnControllerPosChanged>(this);
    mShown->OnConstVarsLoaded.Add<&MetaObject::RefreshLabel>(this);
    mShown->OnUpdateRelation.Add<&MetaObject::RefreshLabel>(this);
    mShown->OnActivityStateChanged.Add<&MetaObject::RefreshLabel>(this);
    mShown->OnPlayerIdSet.Add<&MetaObject::RefreshLabel>(this);
}

void MetaObject::UpdateController() {
    if (mShown) SetPos(mShown->Pos() + mDisplayOffset);
    RefreshLabel();
}

void MetaObject::RefreshLabel() {
    if (!mLabel || !mShown || !mShown->CurrentContext()) return;
    const std::vector<StanceParams>& stances = mView->Look().Stances;
    const auto stance = static_cast<size_t>(GetStance());
    const StanceParams colors = stance < stances.size() ? stances[stance] : StanceParams();
    // a fleet's name can be very long, but mustn't take the room of other names
    constexpr float MAX_NAME_WIDTH = 210;
    mLabel->SetMaxWidth(mShown->IsWarship() ? MAX_NAME_WIDTH : 0);
    mLabel->SetTexts(ShownName(), SecondLine(), mShown->CurrentContext());
    mLabel->SetColors(colors.Text, mView->Look().SecondLine);
    mLabel->SetSign(Sign());
    mLabel->SetImportance(mIsPointedAt ? MapLabel::CHOSEN : Importance());
    mLabel->SetVisible(!IsSelected());  // a selected object has a menu, which shows the name
    if (!mRing && (HasRing() || IsSelected())) mRing = New<MapRing>();
    if (!mRing) return;
    Color32 ring = colors.Ring;
    ring.a = static_cast<uint8_t>(static_cast<float>(ring.a) * RingBrightness());
    mRing->SetColor(ring);
    mRing->SetVisible(HasRing() || IsSelected());
    mRing->SetChosen(IsSelected());
}

void MetaObject::SetPointedAt(bool value) {
    if (std::exchange(mIsPointedAt, value) != value) RefreshLabel();
}

const MetaObjectParams* MetaObject::Record() const { return dynamic_cast<const MetaObjectParams*>(GetVisualParams()); }

// The text that is shown as the object's name. The settings for this type of object may replace the real name.
std::string MetaObject::ShownName() const {
    const MetaObjectParams* look = Record();
    return look && !look->GameText.Text.empty() ? look->GameText.Text : Name();
}

std::string MetaObject::ListName() const {
    const std::string second = SecondLine(),
                      name = !ShownName().empty() ? ShownName()
                                                  : mShown->Node().GetValueOrElse("starTitle", "[type.name]");
    return second.empty() ? name : name + " · " + second;
}

bool MetaObject::IsFoe() const {
    return mShown && mShown->IsWarship() && !mShown->IsOwnedByLocalPlayer() && !mShown->IsAlliedWithLocalPlayer();
}

// ---- Drawing the object ----

float MetaObject::ScreenSize() const {
    const MetaObjectParams* look = Record();
    return look ? look->ScreenSize : 0;
}

void MetaObject::ExtractSize(GfxDisplay& display) {
    ControlledEntity::ExtractSize(display);
    mPictureSize = display.Size();
    mPictureSpot = display.HotSpot();
}

void MetaObject::ScalePicture(float size) {
    const float scale = size / std::max(mPictureSize.x, mPictureSize.y);
    if (CurrentDisplay()) CurrentDisplay()->SetScale(scale);
    mArea.width = mPictureSize.x * scale;
    mArea.height = mPictureSize.y * scale;
    SetHotSpot(mPictureSpot * scale);
}

void MetaObject::UpdateDisplayOffset() {
    // Each second, the object moves by `SPEED` times the distance that is left. When less than `NEAR` is left, it is
    // put on its goal.
    constexpr float SPEED = 5, NEAR = 0.01f;
    const Vector2 rest = mDisplayOffsetGoal - mDisplayOffset;
    if (rest == Vector2() || !mShown) return;
    mDisplayOffset = length(rest) < NEAR ? mDisplayOffsetGoal
                                         : mDisplayOffset + rest * std::min(TimeManager::GetDt() * SPEED, 1.f);
    // The position of a moving object is set in each frame anyway, when its controller moves.
    if (!mShown->IsMoving()) SetPos(mShown->Pos() + mDisplayOffset);
}

void MetaObject::Render(const Vector2& place) {
    // `RING` is the radius of the object's ring, as a share of the picture's size. `CORE` is the size of the area
    // over which no names of other objects are drawn.
    constexpr float DEPTH_RANGE = 10000, RING = 0.6f, CORE = 0.8f, FLATTEST = 0.7f;
    UpdateDisplayOffset();
    const float unit = mView->InterfaceUnit(), size = SeenSize() * unit;
    ScalePicture(size);
    const Vector2 seen = ISceneView::Current()->ToDisplayPos(place);
    ControlledEntity::Render(seen);
    // objects farther down the screen are drawn in front
    if (CurrentDisplay()) CurrentDisplay()->SetDepth(seen.y / DEPTH_RANGE);
    if (mRing) mRing->Show(mView->ToGroundPlane(place), size * RING, unit);
    if (mLoop) mLoop->SetPlace(seen);
    if (IsFighting()) ShowFight(seen, size);
    ShowEffects(seen);
    const Vector2 aside = Record() ? Record()->GameText.AreaOffset * unit : Vector2(0);
    if (mLabel)
        mLabel->SetPlace(seen + aside + Vector2(0, std::max(mArea.height, size * FLATTEST) / 2 + GapAboveName() * unit),
            unit, {seen.x - size * CORE / 2, seen.y - size * CORE / 2, size * CORE, size * CORE});
}

bool MetaObject::IsFighting() const { return mShown && mShown->IsInBattle(); }

void MetaObject::ShowFight(const Vector2& seen, float size) {
    // The time between two hits is random, from `MIN_SECONDS` to `MAX_SECONDS`. `WIDTH` is the radius of the area in
    // which hits appear, as a part of the picture's size. `FLATNESS` is this area's height divided by its width.
    constexpr float MIN_SECONDS = 0.25f, MAX_SECONDS = 0.8f, WIDTH = 0.35f, FLATNESS = 0.6f;
    const double now = TimeManager::GetTimeSeconds();
    if (now < mNextShot) return;
    Random& random = Random::Shared();
    mNextShot = now + random.Range(MIN_SECONDS, MAX_SECONDS);
    const Vector2 beside = random.InsideUnitCircle<Vector2>() * size * WIDTH * Vector2(1, FLATNESS);
    if (FxObject* shot = FxManager::Inst().CreateFxObject("map/fight", seen + beside).Get())
        shot->Intensity = mView->InterfaceUnit();
}

// Shows the effects that the settings of the object's look list. An effect that has ended is only started again when
// the object's state has changed.
void MetaObject::ShowEffects(const Vector2& seen) {
    using enum FxPlacementParams::ViewFlag;
    const MetaObjectParams* look = Record();
    if (!look || look->FxPlacements.empty()) return;
    const auto view = dynamic_cast<const SectorViewParams*>(&mView->Look()) ? SectorOnly : PlanetOnly;
    mEffects.resize(look->FxPlacements.size());
    for (size_t i = 0; i < mEffects.size(); ++i) {
        const FxPlacementParams& placed = look->FxPlacements[i];
        if (!placed.IsFor(CurrentVisualState(), Skin(), view)) {
            mEffects[i].End();
            continue;
        }
        if (!mEffects[i].IsSet()) mEffects[i] = FxManager::Inst().CreateFxObject(placed.Fx, seen);
        FxObject* fx = mEffects[i].Get();
        if (!fx) continue;
        fx->SetPosition(seen + placed.Offset * mView->InterfaceUnit());
        fx->Intensity = placed.Scale * mView->InterfaceUnit() * (placed.DynamicScale ? mView->PictureScale() : 1);
        if (placed.HasAngle()) fx->Dir = placed.Direction();
    }
}

// ---- Taps ----

std::string_view MetaObject::SoundOfWarship() const {
    return mShown && (mShown->IsOwnedByLocalPlayer() || mShown->IsAlliedWithLocalPlayer()) ? "uiselectbase"
                                                                                           : "uiselectenemy";
}

void MetaObject::Select() {
    ControlledEntity::Select();
    RefreshLabel();
}

void MetaObject::Deselect() {
    ControlledEntity::Deselect();
    RefreshLabel();
}

bool MetaObject::OnInputChanged(ACTION_TYPE action) {
    if (action != ACTION_TYPE::Select || InputManager::Inst().HasBeenDragged()) return false;
    if (mView->ConsumeUsedPress()) return true;
    AudioEngine::PlayBank(SelectionSound());
    doors::Hud::SelectObject(Controller());
    return true;
}

}  // namespace qd
