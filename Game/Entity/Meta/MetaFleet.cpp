#include "Game/Entity/Meta/MetaFleet.h"
#include "Game/Controllers/Meta/AttackRules.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Utils/VipPath.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"

namespace qd {

void MetaFleet::Dispose() {
    SafeDispose(mFleetEffects);
    SafeDispose(mRoute);
    SafeDispose(mTime);
    SafeDispose(mNumber);
    SafeDispose(mCorners);
    SafeDispose(mRange);
    MetaShip::Dispose();
}

void MetaFleet::SetController(ObjectController* controller) {
    MetaShip::SetController(controller);
    mFleet = dynamic_cast<MetaFleetController*>(controller);
    SafeDispose(mFleetEffects);
    if (mFleet) mFleetEffects = New<FleetEffects>(*mFleet);
}

void MetaFleet::RegisterForControllerEvents() {
    MetaShip::RegisterForControllerEvents();
    if (mFleet) {
        mFleet->OnNameAttrSet.Add<&MetaFleet::RefreshLabel>(this);
        mFleet->OnVIPRankSet.Add<&MetaFleet::RefreshLabel>(this);
        mFleet->OnBlitzSet.Add<&MetaFleet::RefreshLabel>(this);
        mFleet->OnHealthChanged.Add<&MetaFleet::RefreshLabel>(this);
        mFleet->OnAggressionStateChange.Add<&MetaFleet::RefreshLabel>(this);
        mFleet->OnThiefStateChange.Add<&MetaFleet::RefreshLabel>(this);
        mFleet->OnFreeBattleSlotsChanged.Add<&MetaFleet::RefreshLabel>(this);
        mFleet->OnEscortStateChange.Add<&MetaFleet::RefreshLabel>(this);
        // raised when other fleets begin or cease to escort this one
        mFleet->OnContextMenuStateChange.Add<&MetaFleet::RefreshLabel>(this);
        mFleet->OnTarget.Add<&MetaFleet::RefreshLabel>(this);
        mFleet->OnMove.Add<&MetaFleet::RefreshLabel>(this);
        mFleet->OnDockedToBlackMarket.Add<&MetaFleet::UpdateSelectable>(this);
        mFleet->OnActivityStateChanged.Add<&MetaFleet::UpdateSelectable>(this);
        UpdateSelectable();
    }
    if (const Ref<FleetManager> fleets = doors::RootView::Fleets())
        fleets->OnFleetSelected.Add<&MetaFleet::RefreshLabel>(this);
    // the setting "meta.highlightvalidfleets" changes how bright the rings of fleets are
    ClientSettingsManager::Inst().OnValueChanged.Add<&MetaFleet::RefreshLabel>(this);
}

// ---- Name and state ----

std::string MetaFleet::Name() const {
    if (!mFleet) return {};
    return std::string(FleetKind::NameOf({.IsOwn = mFleet->IsOwnedByLocalPlayer(), .Owner = mFleet->PlayerIdInt()}));
}

std::string MetaFleet::SecondLine() const {
    if (!mFleet) return {};
    if (IsLost()) return "[/s.map_wreck]";
    if (IsAtMarket()) return "[/s.fleets_look_market]";
    const std::string level = mFleet->Level.Get() > 0 ? "[/s.fleets_level]" : "";  // some servers don't send the level
    const auto also = [&](const char* state) { return level + (level.empty() ? "" : " · ") + state; };
    if (mFleet->IsInBattle())
        return mFleet->IsCoopFleet() && mFleet->FreeBattleSlots() > 0 ? "[/s.map_joinable]" : "[/s.map_in_battle]";
    if (mFleet->IsThief()) return also("[/s.map_thief]");
    if (mFleet->IsGuardingBase()) return also("[/s.fleets_look_guard]");
    if (ChasesPlayer()) return also("[/s.map_chase]");
    const int aggression = mFleet->AggressionState();
    if (aggression == MetaFleetController::IRSEC_STATE_PATROL) return also("[/s.map_patrol]");
    return aggression > MetaFleetController::IRSEC_STATE_PATROL ? also("[/s.map_chase]") : level;
}

Stance MetaFleet::GetStance() const {
    if (!mFleet) return Stance::NONE;
    if (IsLost() && mFleet->IsOwnedByNobody()) return StanceOfCargo(*mFleet);
    const bool isOwnerNotAPlayer = mFleet->IsOwnerNotAPlayer() && !IsLost();
    return isOwnerNotAPlayer || ChasesPlayer() ? Stance::WAR : StanceOf(*mFleet, StanceUse::FLEET_LABEL);
}

bool MetaFleet::ChasesPlayer() const {
    const MetaObjectController* prey = mFleet->IsMoving() ? mFleet->Target() : nullptr;
    return prey && prey->IsWarship() && prey->IsOwnedByLocalPlayer() && !mFleet->IsOwnedByLocalPlayer()
        && !mFleet->IsAlliedWithLocalPlayer();
}

std::string_view MetaFleet::Sign() const {
    if (!mFleet || IsLost()) return {};
    if (mFleet->IsBlitzable()) return "map/sign_blitz";
    if (mFleet->HasAllianceFlagship() || mFleet->IsEscortTarget()) return "map/sign_flagship";
    if (mFleet->EscortState() > 0) return "map/sign_protected";
    return mFleet->PlayerVIPRank() > 0 && ShowsVipRanks() ? "map/sign_vip" : "";
}

// The rings of enemies are faint if the selected fleet can't attack them because of their level.
float MetaFleet::RingBrightness() const {
    constexpr float LEFT_ALONE = 0.3f;
    const Ref<ProxyFleet> own = SelectedFleet();
    const bool isFoe = mFleet && IsFoe() && !IsSelected()
        && ClientSettingsManager::Inst().GetSettingOrElse("meta.highlightvalidfleets", true);
    return own && isFoe && !AttackRules::IsSafeFleetTarget(own->Level(), mFleet->Level.Get()) ? LEFT_ALONE : 1;
}

MapLabel::Importance MetaFleet::Importance() const {
    if (mFleet && mFleet->IsOwnedByLocalPlayer()) return MapLabel::OWN;
    return IsFoe() && mFleet->IsOwnerNotAPlayer() ? MapLabel::FOE : MapLabel::FLEET;
}

// ---- Drawing the fleet ----

void MetaFleet::Render(const Vector2& place) {
    constexpr Vector2 BESIDE_MARKET(118, -10);
    if (!mFleet) return;
    if (IsAtMarket()) MoveAside(BESIDE_MARKET * View().UnitOnMap());
    MetaShip::Render(place);
    RenderNumber(place);
    RenderRoute(place);
    RenderCorners(place);
    RenderJumpRange(place);
    mFleetEffects->Render(ISceneView::Current()->ToDisplayPos(place), View().InterfaceUnit());
}

// Draws the number of the player's fleet, as two fleets with the same kind of ship look alike.
void MetaFleet::RenderNumber(const Vector2& place) {
    constexpr Vector2 UPPER_LEFT(-0.42f, -0.36f);
    if (!mFleet->IsOwnedByLocalPlayer()) return;
    const ProxyFleet* own = mNumber ? nullptr : OwnFleet(ToText(mFleet->FleetId()));
    if (own) mOwn = own, mNumber = New<MapChip>(View().Labels(), "[number]", own->CurrentContext(), MapLabel::OWN);
    if (!mNumber) return;
    if (IsAtMarket() || IsLost()) return mNumber->Hide();
    const float unit = View().InterfaceUnit();
    mNumber->Show(
        ISceneView::Current()->ToDisplayPos(place) + UPPER_LEFT * SeenSize() * unit, unit, MapChip::Side::LEFT);
}

Vector2 MetaFleet::ShownDestination() const {
    const MetaObjectController* target = mFleet->Target();
    const ControllerEntities* entities = ControllerEntities::Current();
    const Entity* shown = target && !target->IsMoving() && entities ? entities->GetEntityFromController(*target)
                                                                    : nullptr;
    return shown ? shown->Pos() : mFleet->EndPos();
}

void MetaFleet::RenderRoute(const Vector2& place) {
    // the route is out of date while a new order waits for the server's answer
    const bool isOld = mOwn && mOwn->AwaitsAnswer();
    const bool isShown = mFleet->IsMoving() && (mFleet->IsOwnedByLocalPlayer() || IsSelected()) && !isOld;
    if (isShown && !mRoute) {
        mRoute = New<MapRoute>();
        mTime = New<MapChip>(View().Labels(), "[timer.rem:c]", mFleet->CurrentContext());
    }
    if (!mRoute) return;
    if (!isShown || mFleet->RemainingTime() <= 0) mTime->Hide();
    if (!isShown) return mRoute->Hide();
    const Vector2 end = ShownDestination();
    View().ShowRoute(*mRoute, place, end);
    const ISceneView& view = *ISceneView::Current();
    if (mFleet->RemainingTime() > 0)
        mTime->Show(MiddleOfVisibleRoute(place, view.ShortestWay(place, end)), View().InterfaceUnit());
}

// The middle of the visible part of the route, or of the whole route if no part is visible.
Vector2 MetaFleet::MiddleOfVisibleRoute(const Vector2& from, const Vector2& way) const {
    constexpr int STEPS = 24;
    const ISceneView& view = *ISceneView::Current();
    const Rect& seen = View().Labels().Seen();
    std::optional<int> first;
    int last = 0;
    for (int i = 0; i <= STEPS; ++i)
        if (seen.Contains(view.ToDisplayPos(from + way * (static_cast<float>(i) / STEPS)))) {
            if (!first) first = i;
            last = i;
        }
    const float middle = first ? static_cast<float>(*first + last) / 2 : STEPS / 2.f;
    return view.ToDisplayPos(from + way * (middle / STEPS));
}

bool MetaFleet::IsAtMarket() const { return mFleet && mFleet->CurrentContext() && mFleet->IsDockedToBlackMarket(); }

void MetaFleet::UpdateSelectable() {
    const bool isOutOfReach = IsAtMarket() || mFleet->IsBeyondRecall();
    isOutOfReach ? SetOption(NoEvents) : ClearOption(NoEvents);
    if (isOutOfReach && doors::Hud::IsCurrentContextTarget(*mFleet)) doors::Hud::SelectObject(nullptr);
    RefreshLabel();
}

bool MetaFleet::TakesNextOrder() const {
    return mFleet && mFleet->IsOwnedByLocalPlayer() && mFleet->IsSelected() && !IsAtMarket();
}

float MetaFleet::GapAboveName() const { return TakesNextOrder() ? 14 : MetaShip::GapAboveName(); }

void MetaFleet::RenderCorners(const Vector2& place) {
    constexpr float SIZE_NEARBY = 128, SIZE_FAR_AWAY = 64, PART_OF_SHIP = 1.1f;
    const bool isShown = TakesNextOrder();
    if (isShown && !mCorners) mCorners = New<SelectionCorners>();
    if (!mCorners) return;
    mCorners->SetVisible(isShown);
    const ISceneView& view = *ISceneView::Current();
    const float size = std::max(
        std::lerp(SIZE_NEARBY, SIZE_FAR_AWAY, view.GetScrollCamera()->GetZoom()), SeenSize() * PART_OF_SHIP);
    if (isShown) mCorners->Show(view.ToDisplayPos(place), size * View().InterfaceUnit(), View().InterfaceUnit());
}

// The fleet can only jump to places outside this ring. The ring is bright once the drive is ready.
void MetaFleet::RenderJumpRange(const Vector2& place) {
    constexpr float COOLING = 0.2f, SECONDS = 0.4f, WIDTH = 10, DASHES = 90, BRIGHT = 200;
    const Context* drive = TakesNextOrder() && MetaUtils::IsSectorMap(mFleet->MapId()) ? mFleet->HasAbility("jumpBoost")
                                                                                       : nullptr;
    const float range = drive ? drive->GetValueOrElse("jumpBoost_minJumpRange", 0.f) : 0;
    if (range > 0 && !mRange) mRange = GameFactory::Inst().CreateShape("FlagshipRange", "ground");
    if (!mRange) return;
    mRange->SetVisible(range > 0);
    if (range <= 0) return (void)(mRangeLight = 0);
    const Ref<ProxyFleet> own = OwnFleetOnMap(mFleet->Id());
    const bool isReady = mFleet->IsActiveForJump() && own && own->Node().GetValueOrElse("jumpcooldown.rem", 0.f) <= 0;
    const float goal = isReady ? 1 : COOLING, step = TimeManager::GetDt() / SECONDS;
    mRangeLight += std::clamp(goal - mRangeLight, -step, step);
    const Vector2 middle = View().ToGroundPlane(place);
    const float half = WIDTH * View().InterfaceUnit() / 2;
    mRange->SetArcPosition(middle.x, middle.y);
    mRange->SetArcRadiuses(range - half, range - half, range + half, range + half);
    mRange->SetNumQuads(128);
    mRange->SetTexCoordRepeat({std::round(range / View().InterfaceUnit() / DASHES * 2) + 1, 1});
    mRange->SetAlpha(static_cast<uint8_t>(BRIGHT * mRangeLight));
}

// ---- Taps ----

bool MetaFleet::TakesOrders() const {
    return mFleet && mFleet->IsOwnedByLocalPlayer() && mFleet->IsAvailableForInteraction();
}

// A tap on one of the player's own fleets selects it for the next orders. If the selected fleet is waiting for the
// player to choose which fleet it escorts, the tap chooses this one.
bool MetaFleet::OnInputChanged(ACTION_TYPE action) {
    if (action == ACTION_TYPE::ActivateMetaNode && TakesOrders()) {
        if (InputManager::Inst().HasBeenDragged()) View().BeginOrder(*this);
        return true;
    }
    // a long press has already opened a list, so its end selects nothing
    if (action == ACTION_TYPE::Select && !InputManager::Inst().HasBeenDragged() && View().ConsumeUsedPress())
        return true;
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const bool isEscorted = fleets && fleets->HasPendingEscort(), isTapped = MetaShip::OnInputChanged(action);
    if (!isTapped || !fleets || !mFleet || isEscorted) return isTapped;
    if (const ProxyFleet* own = fleets->GetFleetFromMetaId(mFleet->Id())) fleets->SelectFleet(own->Id());
    return true;
}

}  // namespace qd
