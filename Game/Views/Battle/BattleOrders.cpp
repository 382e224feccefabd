#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Comms/Combat/BattleSocketConnection.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/VoiceActor.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Platform/Base/Random.h"
#include "QDProto/BattleCommands.h"
#include <deque>

namespace qd {

using namespace BattleCommandExtentions;

static constexpr std::string_view AI_SETTING = "combatHud.combatAI", SPAWN_SETTING = "combatHud.spawnedShip";

// The orders of the player's ships in one battle, kept for a player who leaves the battle and comes back. The server
// only sends what ships do, not which orders they have.
struct SavedBattleOrders {
    std::string Battle;
    // the number of each ship's target, by the number of the ship; both come from the server
    std::map<uint32_t, int> Targets;
    std::set<uint32_t> SentOut;
    bool IsRetreating = false;
};

static struct {
    WeakRef<Config> Of;  // orders are dropped when the game starts again with another `Config`
    std::string Player;
    std::deque<SavedBattleOrders> Battles;  // the newest battle comes last
} sSavedOrders;

BattleOrders::BattleOrders(CombatView& view) : mView(view) {
    ClientSettingsManager::Inst().OnValueChanged.Add<&BattleOrders::ResponseOnSetting>(this);
    if (sSavedOrders.Of.Get() != &Config::Inst() || sSavedOrders.Player != Config::Inst().USER_ID) sSavedOrders = {};
    const auto left = std::ranges::find(
        sSavedOrders.Battles, view.BattleController().BattleId(), &SavedBattleOrders::Battle);
    if (left == sSavedOrders.Battles.end()) return;
    mTargetsToRestore = left->Targets;
    mSentOut = left->SentOut;
    mIsRetreating = left->IsRetreating;
}

void BattleOrders::Dispose() {
    if (!IsDisposed()) Keep();
    mSelectedShips.clear();
    Disposable::Dispose();
}

void BattleOrders::Keep() const {
    const CombatController& battle = mView.BattleController();
    if (battle.IsReplay() || battle.IsPlayerSpectator()) return;
    constexpr size_t MAX_SAVED_BATTLES = 8;
    // ships that haven't appeared again yet still have their orders in `mTargetsToRestore`
    SavedBattleOrders left{battle.BattleId(), mTargetsToRestore, mSentOut, mIsRetreating};
    for (const WeakRef<Ship>& ship : mView.AllShips())
        if (ship && CanOrder(*ship) && ship->OrderLine().Target() != ShipOrderLine::NOBODY)
            left.Targets[ship->ShipController()->ServerIndex()] = ship->OrderLine().Target();
    sSavedOrders.Of = &Config::Inst();
    sSavedOrders.Player = Config::Inst().USER_ID;
    std::erase_if(sSavedOrders.Battles, [&](const SavedBattleOrders& known) { return known.Battle == left.Battle; });
    sSavedOrders.Battles.push_back(std::move(left));
    if (sSavedOrders.Battles.size() > MAX_SAVED_BATTLES) sSavedOrders.Battles.pop_front();
}

// Gives ships the targets that they had before the player left. This takes several frames, as ships and buildings
// appear one after the other.
void BattleOrders::RestoreTargets() {
    std::erase_if(mTargetsToRestore, [&](const auto& order) {
        const auto& [id, target] = order;
        Ship* ship = mView.GetShipFromId(id);
        if (!ship || !mView.FindEntity(static_cast<uint32_t>(target))) return false;
        if (CanOrder(*ship)) ship->OrderLine().Attack(target);
        return true;
    });
}

void BattleOrders::Update() {
    std::erase_if(mSelectedShips, [&](const WeakRef<Ship>& ship) { return !ship || !CanOrder(*ship); });
    RestoreTargets();
    if (mIsRetreating) SendOut();
    MarkTargets();
}

// ---- Selecting ships ----

// Ships that were launched during the battle take no orders.
bool BattleOrders::CanOrder(const Ship& ship) const {
    const CombatShipController* controller = ship.ShipController();
    const bool isFight = !mView.BattleController().IsReplay() && !mView.BattleController().IsPlayerSpectator();
    return isFight && controller && controller->Owner.IsPlayerOwnShip && !controller->IsPlayerSpawnShip.Get()
        && !ship.IsDead() && !ship.HasEscaped();
}

bool BattleOrders::IsShipSelected(const Ship& ship) const {
    return std::ranges::any_of(mSelectedShips, [&](const WeakRef<Ship>& one) { return one.Get() == &ship; });
}

void BattleOrders::SelectShip(Ship& ship, bool select, Voice voice, By by) {
    if (select && !CanOrder(ship)) return;
    if (by == By::PLAYER && ship.ShipController()
        && !Rules.AllowsSelection(ship.ShipController()->TutorialTag(), select))
        return;
    const bool wasSelected = std::erase_if(
        mSelectedShips, [&](const WeakRef<Ship>& one) { return one.Get() == &ship; });
    if (select) mSelectedShips.emplace_back(&ship);
    ship.SetChosen(select && Rules.ShowsSelection);
    if (wasSelected == select) return;
    SetGroupSelected(false);
    if (select) Speak("voshipselect", voice);
    OnShipSelected.Raise(ship, select);
}

void BattleOrders::UnselectAllShips(const Ship* except) {
    for (const WeakRef<Ship>& ship : std::vector(mSelectedShips))
        if (ship && ship.Get() != except) SelectShip(*ship, false);
}

void BattleOrders::SelectOnlyThisShip(Ship& ship) {
    UnselectAllShips(&ship);
    SelectShip(ship, true);
}

void BattleOrders::SelectGroup(std::span<Ship* const> ships) {
    if (!Rules.CanSelectGroups) return;
    UnselectAllShips();
    Voice voice = Voice::SPEAKS;
    for (Ship* ship : ships)
        if (ship) SelectShip(*ship, true, std::exchange(voice, Voice::SILENT));
    SetGroupSelected(true);
}

void BattleOrders::SelectAllShips() {
    if (!Rules.CanSelectAll) return;
    for (const WeakRef<Ship>& ship : mView.AllShips())
        if (ship) SelectShip(*ship, true, Voice::SILENT);
}

void BattleOrders::SelectAllShipsOfType(std::string_view category) {
    for (const WeakRef<Ship>& ship : mView.AllShips())
        if (ship && ship->Controller() && ship->Controller()->Node().GetValueOrElse("type.uiCategory", "") == category)
            SelectShip(*ship, true, Voice::SILENT);
}

bool BattleOrders::AreAllShipsSelected() const {
    return std::ranges::all_of(mView.AllShips(),
        [&](const WeakRef<Ship>& ship) { return !ship || !CanOrder(*ship) || IsShipSelected(*ship); });
}

// ---- Orders ----

IBattleComms* BattleOrders::Comms() const { return mView.BattleController().Comms().Get(); }

void BattleOrders::SetGroupSelected(bool value) const {
    if (auto* comms = dynamic_cast<BattleSocketConnection*>(Comms())) comms->CurrentSelectionIsGroup = value;
}

void BattleOrders::SendIfAny(Command& command) const {
    if (IBattleComms* comms = Comms(); comms && !command.unitCommands.empty()) comms->SendCommand(command);
}

void BattleOrders::Send(const std::function<void(Command&, Ship&)>& add) {
    mIsRetreating = false;
    mLastMove = {};
    mTargetsToRestore.clear();
    Command command;
    for (const WeakRef<Ship>& ship : mSelectedShips)
        if (ship && CanOrder(*ship)) add(command, *ship);
    SendIfAny(command);
}

static int IdOf(const ControlledEntity& entity) {
    const auto* controller = dynamic_cast<const CombatObjectController*>(entity.Controller());
    return controller ? static_cast<int>(controller->ServerIndex()) : ShipOrderLine::NOBODY;
}

void BattleOrders::NoteSentOut(const Ship& ship) {
    if (ship.ShipController()) mSentOut.insert(ship.ShipController()->ServerIndex());
}

bool BattleOrders::HasSentOut(const CombatShipController& ship) const { return mSentOut.contains(ship.ServerIndex()); }

// Whether an order to this place makes ships leave the battle. The first order to a place beyond the battle's edge only
// shows a warning, so that no ship leaves by mistake. If the edge isn't shown, there is no warning.
bool BattleOrders::MakesShipsLeave(const Vector2& place) {
    constexpr double HASTY = 0.7, TIME_TO_MEAN_IT = 8;
    const BattleFacts& facts = mView.BattleController().Facts();
    if (!facts.ShowBattleRadius) return facts.CanEscape;
    if (!facts.CanEscape || mView.Area().Contains(place)) return false;
    const double now = TimeManager::GetTimeSeconds(), since = now - mEdgeToldAt;
    if (since > HASTY && since < TIME_TO_MEAN_IT) return true;
    if (since >= TIME_TO_MEAN_IT) mEdgeToldAt = now;
    OnNews.Raise(Context::Root().Process("[/s.combat_edge]"));
    return false;
}

// Whether the ship follows the player's orders. It doesn't while an enemy controls it.
static bool ObeysPlayer(const Ship& ship) {
    return ship.ShipController() && !ship.ShipController()->Status.IsInMindControlEffect();
}

BattleOrders::ShipOrder BattleOrders::OrderOf(Ship& ship) {
    const ShipOrderLine& line = ship.OrderLine();
    return {WeakRef(&ship), line.Goal(), line.GetWay(), line.Target(), line.GetMeans()};
}

// Moves the selected ships and keeps their formation: the primary ship goes to `place`, and the others move by the
// same distance in the same direction. For a ship that is still flying into the battle, the place where it will
// arrive counts as its position.
void BattleOrders::MoveSelectedShipsToLocation(const Vector2& place, bool strafe) {
    const auto primary = std::find_if(mSelectedShips.rbegin(), mSelectedShips.rend(),
        [](const WeakRef<Ship>& ship) { return ship && ObeysPlayer(*ship); });
    if (primary == mSelectedShips.rend()
        || !Rules.AllowsMove(
            strafe ? TutorialBattleRestrictions::MovementType::Strafe : TutorialBattleRestrictions::MovementType::Move,
            place))
        return;
    const Vector2 way = place - (*primary)->Goal();
    const bool isHeld = !MakesShipsLeave(place);
    LastMove move{.Time = TimeManager::GetTimeSeconds(), .EndedRetreat = mIsRetreating};
    Send([&](Command& command, Ship& ship) {
        if (!ObeysPlayer(ship)) return;
        const Vector2 wanted = ship.Goal() + way,
                      goal = isHeld ? mView.Area().ClampPosition(ship.Goal(), wanted) : wanted;
        if (!mView.Area().Contains(goal)) NoteSentOut(ship);
        const Vector2 there = mView.Iso().isoToServerCoords(goal);
        AddMoveCommand(command, IdOf(ship), there.x, there.y, ANY_DIRECTION, strafe);
        move.Ships.push_back(OrderOf(ship));
        ship.OrderLine().GoTo(goal, strafe ? ShipOrderLine::Way::STRAFE : ShipOrderLine::Way::AHEAD);
    });
    mLastMove = std::move(move);
    mView.Music().BeginFight();
    Speak("voshipmove");
    AudioEngine::PlayBank("shipmovestart", (*primary)->Controller(), {(*primary)->Pos(), 0});
}

bool BattleOrders::TakeBackMoveSince(double time) {
    if (mLastMove.Time < time || mLastMove.IsTakenBack) return false;
    SwapLastMove();
    return true;
}

void BattleOrders::GiveMoveAgain() {
    if (mLastMove.IsTakenBack) SwapLastMove();
}

// Takes the last move back, or gives it again: exchanges the ships' present orders with the stored ones.
void BattleOrders::SwapLastMove() {
    Command command;
    for (ShipOrder& other : mLastMove.Ships) {
        if (!other.Who || !CanOrder(*other.Who)) continue;
        const ShipOrder order = std::exchange(other, OrderOf(*other.Who));
        const int id = IdOf(*order.Who);
        ShipOrderLine& line = order.Who->OrderLine();
        if (order.Goal) {
            const Vector2 there = mView.Iso().isoToServerCoords(*order.Goal);
            AddMoveCommand(command, id, there.x, there.y, ANY_DIRECTION, order.Way == ShipOrderLine::Way::STRAFE);
            line.GoTo(*order.Goal, order.Way);
        } else if (order.Target != ShipOrderLine::NOBODY && order.Means == ShipOrderLine::Means::ATTACK) {
            AddAttackCommand(command, id, order.Target);
            line.Attack(order.Target);
        } else {
            // without a place to go to, a ship stays where it is and only aims at its target
            AddCancelCommand(command, id);
            if (order.Target != ShipOrderLine::NOBODY) AddPrimaryTargetCommand(command, id, order.Target);
            line.Attack(order.Target, order.Means);
        }
    }
    std::swap(mIsRetreating, mLastMove.EndedRetreat);
    mLastMove.IsTakenBack = !mLastMove.IsTakenBack;
    SendIfAny(command);
}

void BattleOrders::RotateSelectedShips(const std::function<Vector2(const Ship&, const Vector2&)>& way) {
    Send([&](Command& command, Ship& ship) {
        const Vector2 there = mView.Iso().isoToServerCoords(way(ship, ship.Goal()));
        const float angle = std::atan2(there.y, there.x);
        if (Rules.AllowsRotation(angle)) AddRotationCommand(command, IdOf(ship), angle, false);
    });
}

void BattleOrders::SelectedShipsAttackTarget(const ControlledEntity& target) {
    if (mSelectedShips.empty() || IdOf(target) == ShipOrderLine::NOBODY) return;
    Send([&](Command& command, Ship& ship) {
        AddAttackCommand(command, IdOf(ship), IdOf(target));
        ship.OrderLine().Attack(IdOf(target));
    });
    Speak("voshipattack");
    OnAttackOrdered.Raise(target);
}

bool BattleOrders::AreAimedAt(const ControlledEntity& target) const {
    return std::ranges::all_of(
        mSelectedShips, [&](const WeakRef<Ship>& ship) { return !ship || ship->OrderLine().Target() == IdOf(target); });
}

void BattleOrders::SelectedShipsSetPrimaryTarget(const ControlledEntity& target) {
    if (mSelectedShips.empty() || IdOf(target) == ShipOrderLine::NOBODY) return;
    const bool isAgain = AreAimedAt(target);
    if (isAgain && !Rules.CanClearTarget) return;
    const int id = isAgain ? ShipOrderLine::NOBODY : IdOf(target);
    Send([&](Command& command, Ship& ship) {
        AddPrimaryTargetCommand(command, IdOf(ship), id);
        ship.OrderLine().Attack(id, ShipOrderLine::Means::AIM);
    });
    if (!isAgain) Speak("voshipprimarytargetacquired");
    OnAttackOrdered.Raise(target);
}

void BattleOrders::CancelActionsOnSelectedShips() {
    if (!Rules.CanMove) return;
    Send([](Command& command, Ship& ship) {
        AddCancelCommand(command, IdOf(ship));
        ship.OrderLine().Stop();
    });
}

void BattleOrders::Speak(std::string_view line, Voice voice) const {
    const Ship* ship = mSelectedShips.empty() ? nullptr : mSelectedShips.back().Get();
    if (voice == Voice::SILENT || !ship || !ship->ShipController()) return;
    VoiceActor::Inst().Play(ship->ShipController()->Owner.VoiceActor, line, ship->Controller(), {ship->Pos(), 0});
}

void BattleOrders::OnShipLost(const Ship& lost) const {
    std::vector<const Ship*> attackers;
    for (const WeakRef<Ship>& ship : mView.AllShips())
        if (ship && CanOrder(*ship) && ship->OrderLine().Target() == IdOf(lost)) attackers.push_back(ship.Get());
    if (attackers.empty()) return;
    const Ship& ship = *attackers[static_cast<size_t>(Random::Shared().Range(0, static_cast<int>(attackers.size())))];
    VoiceActor::Inst().Play(
        ship.ShipController()->Owner.VoiceActor, "voshipprimarytargetdestroyed", ship.Controller(), {ship.Pos(), 0});
}

// ---- Targets ----

// Marks the selected ships' targets and the primary ship's range. In a battle of many ships there is too little room
// for all health bars, so most undamaged ships have none.
void BattleOrders::MarkTargets() const {
    constexpr size_t CROWD = 12;
    const bool isCrowd = mView.AllShips().size() >= CROWD, isChoice = !AreAllShipsSelected(),
               showsReach = Rules.ShowsArcs && (isChoice ? !mSelectedShips.empty() : mSelectedShips.size() == 1);
    for (const WeakRef<Ship>& ship : mView.AllShips()) {
        if (!ship) continue;
        ship->ShowRange(showsReach && mSelectedShips.back().Get() == ship.Get());
        if (ship->ShipController()) ship->SetTargeted(IsTarget(*ship));
        ship->ShowFullBars(!isCrowd || ship->IsTargeted() || (isChoice && IsShipSelected(*ship)));
    }
}

bool BattleOrders::IsTarget(const Ship& ship) const {
    return std::ranges::any_of(
        mSelectedShips, [id = IdOf(ship)](const WeakRef<Ship>& own) { return own && own->OrderLine().Target() == id; });
}

bool BattleOrders::IsWatched(const Ship& ship) const {
    const CombatShipController* controller = ship.ShipController();
    return controller && (controller->Owner.IsPlayerOwnShip || IsTarget(ship));
}

// The target of the primary ship. If that ship has none, a near enemy with little health left.
const ControlledEntity* BattleOrders::BestTarget() const {
    if (mSelectedShips.empty() || !mSelectedShips.back()) return nullptr;
    Ship& primary = *mSelectedShips.back();
    const ControlledEntity *best = nullptr, *attacked = nullptr;
    float least = std::numeric_limits<float>::max();
    const auto consider = [&](const ControlledEntity& enemy, float health) {
        if (IdOf(enemy) == primary.OrderLine().Target()) attacked = &enemy;
        const float cost = distance(primary.Pos(), enemy.Pos()) * (0.5f + health);
        if (std::exchange(least, std::min(least, cost)) > cost) best = &enemy;
    };
    for (const WeakRef<Ship>& ship : mView.AllShips()) {
        const CombatShipController* controller = ship ? ship->ShipController() : nullptr;
        if (controller && !controller->IsFriendlySide() && !ship->IsDead() && !ship->HasEscaped())
            consider(*ship, controller->Vitals.Health());
    }
    for (const auto& module : mView.BattleController().Modules()) {
        const ControlledEntity* building = module->IsTarget() ? mView.GetEntityFromController(*module) : nullptr;
        if (building) consider(*building, module->Vitals.Health());
    }
    return attacked ? attacked : best;
}

bool BattleOrders::IsFocused() const {
    const int target = mSelectedShips.empty() || !mSelectedShips.back() ? ShipOrderLine::NOBODY
                                                                        : mSelectedShips.back()->OrderLine().Target();
    const auto attacksIt = [&](const WeakRef<Ship>& ship) { return !ship || ship->OrderLine().Target() == target; };
    return target != ShipOrderLine::NOBODY && std::ranges::all_of(mSelectedShips, attacksIt);
}

void BattleOrders::FocusFire() {
    if (IsFocused()) return CancelActionsOnSelectedShips();
    if (const ControlledEntity* target = BestTarget()) SelectedShipsAttackTarget(*target);
}

// ---- Orders to all of the player's ships ----

bool BattleOrders::CanRetreat() const {
    const CombatController& battle = mView.BattleController();
    const bool canLead = !battle.IsReplay() && !battle.IsPlayerSpectator() && battle.Facts().CanEscape;
    return canLead
        && std::ranges::any_of(mView.AllShips(), [&](const WeakRef<Ship>& ship) { return ship && CanOrder(*ship); });
}

void BattleOrders::Retreat() {
    if (!CanRetreat()) return;
    mIsRetreating = true;
    mLastMove = {};
    mLeaving.clear();
    SendOut();
    Speak("voshipmove");
}

// What ships flee from: the middle of the enemy's ships. The buildings of an enemy stand around the middle of the
// battle.
Vector2 BattleOrders::MiddleOfEnemies() const {
    const CombatController& battle = mView.BattleController();
    Vector2 sum(0);
    float count = 0;
    for (const WeakRef<Ship>& ship : mView.AllShips()) {
        if (!ship || !ship->ShipController() || ship->ShipController()->IsFriendlySide()) continue;
        if (ship->IsDead() || ship->HasEscaped()) continue;
        sum += ship->GetServerPos();
        ++count;
    }
    const bool isAtTheirBase = std::ranges::any_of(battle.Modules(), [](const auto& one) { return one->IsTarget(); });
    return count == 0 || isAtTheirBase ? battle.Facts().ServerWeightedAverage : sum / count;
}

// Sends each ship out of the battle, away from the enemy.
void BattleOrders::SendOut() {
    constexpr float BEYOND = 2.5f, FAR = 1e4f;  // `FAR` is for battles whose edge isn't known
    const BattleFacts& facts = mView.BattleController().Facts();
    const float distance = facts.ShowBattleRadius ? facts.BattleRadius * BEYOND : FAR;
    const Vector2 enemies = MiddleOfEnemies();
    Command command;
    std::erase_if(mLeaving, [](const WeakRef<Ship>& ship) { return !ship; });
    for (const WeakRef<Ship>& ship : mView.AllShips()) {
        const bool isTold = std::ranges::any_of(
            mLeaving, [&](const WeakRef<Ship>& one) { return one.Get() == ship.Get(); });
        if (!ship || isTold || !CanOrder(*ship) || !ObeysPlayer(*ship) || ship->ShipController()->Warp.IsWrapping())
            continue;
        const Vector2 place = ship->GetServerPos(), way = place - enemies;
        const Vector2 out = place + (length(way) > 1 ? normalize(way) : Vector2(1, 0)) * distance;
        AddMoveCommand(command, IdOf(*ship), out.x, out.y, ANY_DIRECTION, false);
        ship->OrderLine().GoTo(mView.Iso().serverToIsoCoords(out));
        mLeaving.emplace_back(ship);
        NoteSentOut(*ship);
    }
    SendIfAny(command);
}

bool BattleOrders::PutInGroups(std::span<const std::pair<CombatShipController*, int>> groups) {
    if (const IBattleComms* comms = Comms(); comms && !comms->IsConnected()) return false;
    Command command;
    for (const auto& [ship, group] : groups) {
        if (std::exchange(ship->GroupIndex, group) == group) continue;
        comms::client::UnitCommand& change = command.unitCommands.Add();
        change.unit = static_cast<int>(ship->ServerIndex());
        change.groupIndex.Make().index = static_cast<uint32_t>(group);
    }
    SendIfAny(command);
    return true;
}

static bool IsSettingOn(std::string_view setting, bool isUsual) {
    return ClientSettingsManager::Inst().GetSettingOrElse(setting, isUsual);
}

void BattleOrders::ToggleAIMode() {
    IBattleComms* comms = Comms();
    if (!comms || !Rules.CanToggleAI) return;
    const bool isOn = !IsSettingOn(AI_SETTING, true);
    AudioEngine::PlayBank(isOn ? "uiaion" : "uiaioff");
    comms->SetAIMode(isOn);
    ClientSettingsManager::Inst().SetSetting(AI_SETTING, isOn);
    ShowAIMode();
}

void BattleOrders::ResponseOnSetting(std::string_view key) const {
    if (key == AI_SETTING) ShowAIMode();
}

bool BattleOrders::LaunchesCraft() const {
    return std::ranges::any_of(mView.BattleController().Ships(), [](const auto& ship) {
        return ship->Owner.IsPlayerOwnShip && ship->IsSpawnerShip() && ship->SpawnShipMode.Get() != 0;
    });
}

void BattleOrders::ToggleSpawnShipMode() {
    IBattleComms* comms = Comms();
    if (!comms) return;
    const bool isOn = !LaunchesCraft();
    comms->SetSpawnShipMode(isOn);
    ClientSettingsManager::Inst().SetSetting(SPAWN_SETTING, isOn);
    for (const auto& ship : mView.BattleController().Ships())
        if (ship->Owner.IsPlayerOwnShip) ship->SpawnShipMode.Set(isOn);
}

// Only sends whether ships launch craft. The server already knows whether they fight by themselves.
void BattleOrders::BeginModes() {
    const bool hasSpawner = std::ranges::any_of(mView.BattleController().Ships(),
        [](const auto& ship) { return ship->Owner.IsPlayerOwnShip && ship->IsSpawnerShip(); });
    if (hasSpawner && IsSettingOn(SPAWN_SETTING, LaunchesCraft()) != LaunchesCraft()) ToggleSpawnShipMode();
    ShowAIMode();
}

void BattleOrders::ShowAIMode() const {
    Context::Root().SetItem("dialog.combathud.aimode", IsSettingOn(AI_SETTING, true) ? 1 : 0);
}

}  // namespace qd
