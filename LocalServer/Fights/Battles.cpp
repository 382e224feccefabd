#include "LocalServer/Fights/Battles.h"
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/Hunt.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Fights/Fights.h"
#include "Platform/Base/Clock.h"

namespace qd::server {

RunningBattle::RunningBattle(const battle::BattleDefinitions& battleDefinitions, Setting setting)
    : Fight(battleDefinitions, setting.Seed), mSetting(std::move(setting)),
      mSnapshots(Fight, mSetting.MapId, mSetting.Middle), mRecording(mSetting.ReplayFolder) {}

RunningBattle::~RunningBattle() {
    for (BattleClient* client : std::exchange(mClients, {})) client->End();
}

std::string RunningBattle::AddressFor(int player, std::string_view name) {
    auto pass = std::ranges::find(mPasses, player, &Pass::Player);
    if (pass == mPasses.end()) pass = mPasses.insert(pass, {MakeGuid(), player, std::string(name)});
    return fmt::format("{}|{}", Id(), pass->Token);
}

const RunningBattle::Pass* RunningBattle::FindPass(std::string_view token) const {
    const auto pass = std::ranges::find(mPasses, token, &Pass::Token);
    return pass == mPasses.end() ? nullptr : &*pass;
}

void RunningBattle::Begin(double inSeconds) {
    mBeginsAt = mStepAt = Clock::Seconds() + inSeconds;
    mNext.Set(inSeconds, [this] { Step(); });
}

double RunningBattle::SecondsLeft() const { return Fight.Time() > 0 ? 0 : std::max(mBeginsAt - Clock::Seconds(), 0.0); }

void RunningBattle::FixFleets() {
    if (std::exchange(mHasGathered, true)) return;
    if (mSetting.OnFixFleets) mSetting.OnFixFleets(*this);
    BeginRecording();
}

void RunningBattle::Finish() {
    FixFleets();
    while (!Fight.HasEnded()) Advance();
    mRecording.Save();
    mIsOver = true;
    if (mSetting.OnEnd) mSetting.OnEnd(*this);
}

bool RunningBattle::SkipTime(double seconds) {
    mBeginsAt -= seconds;
    mStepAt -= seconds;
    while (!mIsOver && mAfter < STEPS_AFTER_END && mStepAt <= Clock::Seconds()) Step();
    return !mIsOver && mAfter < STEPS_AFTER_END;
}

void RunningBattle::BeginRecording() {
    mState.Clear();
    mSnapshots.WriteWhole(mState);
    mRecording.Add(mState);
}

void RunningBattle::Advance() {
    constexpr double HELP_DELAY = 15;  // seconds after the start of the battle, when other players may come to help
    if (mSetting.OnCall && Fight.Time() >= HELP_DELAY && !std::exchange(mHasCalled, true)) mSetting.OnCall(*this);
    Fight.Step();
    mState.Clear();
    mSnapshots.WriteStep(mState);
    mRecording.Add(mState);
}

void RunningBattle::Enter(BattleClient& client) {
    // When a player arrives, the countdown to the battle is shortened to this many seconds. In this time, the player
    // can look around.
    constexpr double SHORT_COUNTDOWN = 5;
    FixFleets();
    if (!client.IsWatching() && SecondsLeft() > SHORT_COUNTDOWN) {
        mBeginsAt = mStepAt = Clock::Seconds() + SHORT_COUNTDOWN;
        mNext.Set(SHORT_COUNTDOWN, [this] { Step(); });
    }
    mState.Clear();
    mSnapshots.WriteWhole(mState);
    if (SecondsLeft() > 0) mState.countdownTime = static_cast<uint32_t>(SecondsLeft() * 1000);
    mClients.push_back(&client);
    for (const BattleClient* other : mClients)
        if (other->IsWatching()) other->WriteWatcher(mState.spectatorstates.Add(), true);
    client.Send(mState);
    if (client.IsWatching()) TellWatcher(client, true);
    if (mAfter < STEPS_AFTER_END) return;  // the battle isn't over, so there is no report yet
    mState.Clear();
    mSnapshots.WriteReport(mState, Replay());
    client.Send(mState);
}

void RunningBattle::Leave(BattleClient& client) {
    mClients.remove(&client);
    const auto isOtherDevice = [&](const BattleClient* other) {
        return other->IsWatching() && other->Player() == client.Player();
    };
    if (client.IsWatching() && std::ranges::none_of(mClients, isOtherDevice)) TellWatcher(client, false);
}

bool RunningBattle::IsLedBy(int player) const {
    return std::ranges::any_of(
        mClients, [player](const BattleClient* client) { return !client->IsWatching() && client->Player() == player; });
}

void RunningBattle::TellWatcher(const BattleClient& client, bool isHere) {
    mState.Clear();
    client.WriteWatcher(mState.spectatorstates.Add(), isHere);
    SendToAll(mState, &client);
}

void RunningBattle::SendToAll(const comms::BattleState& state, const BattleClient* except) {
    for (BattleClient* client : std::list(mClients))
        if (client != except) client->Send(state);
}

void RunningBattle::Step() {
    // Seconds until the battle is removed. This gives slow clients time to read the report.
    constexpr double REPORT_TIME = 30;
    const bool begins = Fight.Time() <= 0;
    FixFleets();
    mStepAt += battle::Battle::STEP;
    Advance();
    SendToAll(mState);
    if (begins && !Fight.HasEnded() && mSetting.OnBegin) mSetting.OnBegin(*this);
    if (Fight.HasEnded() && ++mAfter == 1 && mSetting.OnEnd) mSetting.OnEnd(*this);
    if (mAfter < STEPS_AFTER_END) return mNext.Set(mStepAt - Clock::Seconds(), [this] { Step(); });
    // The report isn't recorded, since clients that play the recording would stop there.
    mRecording.Save();
    mState.Clear();
    mSnapshots.WriteReport(mState, Replay());
    SendToAll(mState);
    mNext.Set(REPORT_TIME, [this] { mIsOver = true; });
}

bool Battles::Load(const std::string& definitions, const std::string& webFolder, std::string& problem) {
    if (!webFolder.empty()) mReplayFolder = webFolder + "/replays";
    return mBattleDefinitions.Load(definitions, problem);
}

RunningBattle& Battles::Make(RunningBattle::Setting setting) {
    mBattles.remove_if([](const RunningBattle& battle) { return battle.IsOver(); });
    setting.Id = mNextId++;
    setting.ReplayFolder = mReplayFolder;
    return mBattles.emplace_back(mBattleDefinitions, std::move(setting));
}

RunningBattle* Battles::Find(std::string_view id) {
    const auto found = std::ranges::find_if(
        mBattles, [&](const RunningBattle& battle) { return ToText(battle.Id()) == id; });
    return found == mBattles.end() ? nullptr : &*found;
}

bool Battles::SkipTime(double seconds) {
    bool isOn = false;
    for (RunningBattle& battle : mBattles) isOn |= battle.SkipTime(seconds);
    return isOn;
}

// ---- Players' own ----

static std::string BattleAddressLine(RunningBattle& battle, int fleet, const Player& player) {
    std::string line;
    const std::string address = battle.AddressFor(player.Id, PlayerName(player.Base));
    const BaseObject* fights = player.Base.Find(fleet);
    // If the fleet fights in a campaign, this is the ID of the player's present attempt at the campaign, otherwise 0.
    const int owner = fights ? NumberIn(fights->Values, "customCombatId") : 0;
    if (owner) AppendLine(line, 'v', owner, "ticc", address);
    else if (fleet) AppendLine(line, 'v', fleet, "bj", address, battle.SecondsLeft());
    else AppendLine(line, 'v', -1, "c", address, battle.SecondsLeft());
    return line;
}

std::string Battles::Lines(const Player& player) {
    std::string lines;
    for (const Fight& fight : player.Base.Fights)
        if (RunningBattle* battle = Find(ToText(fight.BattleId)))
            lines += BattleAddressLine(*battle, fight.Fleet, player);
    return lines;
}

void Battles::Help(Player& player, const Fight& fight, int fleet) {
    RunningBattle& battle = *Find(ToText(fight.BattleId));
    Reinforce(BaseChange(player.Base, mCore.GetDefinitions()), *player.Base.Find(fleet), battle.Fight, player.Id);
    mCore.TellPlayer(player, BattleAddressLine(battle, fleet, player));
}

void Battles::End(Player& player, RunningBattle& battle) {
    const auto over = std::ranges::find(player.Base.Fights, battle.Id(), &Fight::BattleId);
    if (over == player.Base.Fights.end()) return;
    const Fight fight = *over;
    player.Base.Fights.erase(over);
    BaseChange base(player.Base, mCore.GetDefinitions());
    battle::Fleet& own = *std::ranges::find(battle.Fight.Fleets, player.Id, &battle::Fleet::Player);
    own.Medals = std::max(MedalsFor(base, fight, battle.Fight.OutcomeFor(own.Side)), -player.Social.Medals);
    EndFight(base, fight, battle.Fight, player.Id, ToText(battle.Id()), battle.Replay());
    const bool hasWon = fight.Fleet && battle.Fight.OutcomeFor(battle.Fight.Fleets[0].Side) == 1;
    UpdateHunt(base, mCore.GetPlan());
    if (hasWon) EarnPoints(base, fight.Enemy, ToText(battle.Id()));
    UpdateMissions(base);
    mCore.TellPlayer(player, base.Lines);
    if (OnEnd) OnEnd(player, fight, battle.Fight);
}

static bool IsRaider(const Definitions& known, std::string_view captain) {
    return std::ranges::any_of(known.Raids(), [&](const RaidWave& wave) {
        const ItemType* raiders = known.Find(wave.Enemy);
        return raiders && raiders->Name == captain;
    });
}

// Adds the player's base to the battle as it is now. The player may have built or repaired something since the raid was
// announced.
void Battles::Defend(Player& player, RunningBattle& battle) {
    const auto fight = std::ranges::find(player.Base.Fights, battle.Id(), &Fight::BattleId);
    BaseChange base(player.Base, mCore.GetDefinitions());
    CallDefenders(base);
    Prepare(base, *fight, battle.Middle(), battle.Fight, player.Id);
    if (!base.Lines.empty()) mCore.TellPlayer(player, base.Lines);
}

// Adds the fleets that have returned during the countdown, and tells clients that the raid has begun.
void Battles::BeginRaid(Player& player, RunningBattle& battle) {
    BaseChange base(player.Base, mCore.GetDefinitions());
    for (const int fleet : CallDefenders(base)) Reinforce(base, *player.Base.Find(fleet), battle.Fight, player.Id);
    mCore.TellPlayer(player, base.Lines + BattleAddressLine(battle, 0, player));
}

// Chooses a computer player who joins the player's battle: a friend of the player if there is one, else any computer
// player who is no foe and isn't blocked. 0: there is none.
static int ChooseBattleHelper(const Player& player, const Definitions& known, const MapPlan& plan, const Fight& fight) {
    const SocialRecord& own = player.Social;
    std::vector<int> chosen, others;
    for (int id = MapPlan::FIRST_CAPTAIN; id < MapPlan::FIRST_CAPTAIN + plan.CountCaptains(); ++id) {
        const std::string blocked = ToText(id) + ":";
        if (IsRaider(known, plan.NameOfCaptain(id)) || plan.NameOfCaptain(id) == fight.CaptainName
            || std::ranges::count(own.Foes, id)
            || std::ranges::any_of(own.Chat.Ignored, [&](const std::string& one) { return one.starts_with(blocked); }))
            continue;
        (std::ranges::count(own.Friends, id) ? chosen : others).push_back(id);
    }
    const std::vector<int>& all = chosen.empty() ? others : chosen;
    return all.empty() ? 0 : all[fight.Seed % all.size()];
}

// Some enemies are too strong for one fleet. If the player has sent too few and no other player has joined the
// battle, a computer player does.
void Battles::CallNeighbour(Player& player, const Fight& fight, battle::Battle& battle) {
    constexpr double ON_HIS_WAY = 5;
    const Definitions& known = mCore.GetDefinitions();
    const ItemType* enemy = known.Find(fight.Enemy);
    const auto helpers = std::ranges::count_if(
        player.Base.Voyages, [&](const Voyage& out) { return out.Battle == fight.Fleet && out.Fleet != fight.Fleet; });
    if (!fight.Fleet || !enemy || helpers >= enemy->Helpers || battle.Fleets.size() > 2) return;
    int bridge = std::min(BaseChange(player.Base, known).BridgeLevel(), known.StrongestBase());
    const EnemyBasePlan* home = known.FindBase(std::string(Definitions::CAPTAINS_BASE) + ToText(bridge));
    // A base without ships can't send any, so the next stronger kind of base is used.
    while (home && home->Guards.empty())
        home = known.FindBase(std::string(Definitions::CAPTAINS_BASE) + ToText(++bridge));
    if (!home) return;
    const MapPlan& plan = mCore.GetPlan();
    const int captain = ChooseBattleHelper(player, known, plan, fight);
    if (!captain) return;
    battle.Join({.Player = captain,
                    .Name = std::string(plan.NameOfCaptain(captain)),
                    .Level = bridge * 3,
                    .ComesAt = battle.Time() + ON_HIS_WAY},
        battle.Known().ShipsOf(home->Guards));
}

// Whether the battle waits while the player reads the lesson about it. The player's first battle would otherwise be
// over too soon.
static bool WaitsForLesson(const ServerOptions& options, const Player& player, const Fight& fight) {
    constexpr std::string_view FIRST_ENEMY = "FLT_01";
    const BaseObject* lessons = player.Base.Find("ScriptTriggerSystem");
    return fight.Fleet && fight.Enemy == FIRST_ENEMY && options.HasLessons && lessons
        && NumberIn(lessons->Values, "triggers.LS_BATTLE.state") != 1;
}

// Seconds until raiders attack. An antenna in the base makes the warning come earlier.
static double RaidCountdown(Base& base) {
    constexpr std::pair<std::string_view, double> ANTENNAS[] = {{"MOD_REB_ANT_01", 20}, {"MOD_REB_ANT_02", 40}};
    double seconds = 20;
    for (const auto& [type, sooner] : ANTENNAS)
        if (const BaseObject* antenna = base.Find(type); antenna && !antenna->IsToPlace && antenna->Work.Tag != "build")
            seconds += sooner;
    return seconds;
}

void Battles::Begin(Player& player) {
    constexpr double COUNTDOWN = 5;
    for (;;) {  // starts again from the first fight each time, since a battle that ends at once changes the list
        const auto fight = std::ranges::find(player.Base.Fights, 0, &Fight::BattleId);
        if (fight == player.Base.Fights.end()) return;
        const BaseChange base(player.Base, mCore.GetDefinitions());
        // An attack that doesn't begin on a map doesn't name the base's owner. Any computer player becomes the owner.
        const bool isCaptains = base.Known.FindBase(fight->Enemy) && !base.Known.Find(fight->Enemy);
        if (const MapPlan& plan = mCore.GetPlan(); isCaptains && !fight->Captain) {
            fight->Captain = plan.AnyCaptain(fight->Seed);
            fight->CaptainName = plan.NameOfCaptain(fight->Captain);
        }
        if (fight->Fleet && fight->Captain && OnAttack) OnAttack(player);
        const Voyage* out = player.Base.FindVoyage(fight->Fleet);
        const auto ofRaid = [&](void (Battles::*method)(Player&, RunningBattle&)) {
            return [this, method, id = player.Id, isRaid = !fight->Fleet](RunningBattle& battle) {
                if (isRaid) (this->*method)(*mCore.GetWorld().Find(id), battle);
            };
        };
        RunningBattle& battle = Make({.Seed = fight->Seed,
            .MapId = out ? out->Map : player.HomePlanet,
            .Middle = BattlefieldCentre(base, *fight),
            .OnFixFleets = ofRaid(&Battles::Defend),
            .OnBegin = ofRaid(&Battles::BeginRaid),
            .OnEnd =
                [this, id = player.Id](RunningBattle& over) {
                    End(*mCore.GetWorld().Find(id), over);
                    for (const auto& helper : mCore.GetWorld().Players()) End(*helper, over);
                },
            .OnCall = [this, id = player.Id, fight = *fight](
                          RunningBattle& battle) { CallNeighbour(*mCore.GetWorld().Find(id), fight, battle.Fight); }});
        fight->BattleId = battle.Id();
        if (fight->Fleet) Prepare(base, *fight, battle.Middle(), battle.Fight, player.Id);
        constexpr double EXPLAINED = 15;  // seconds that the player has for reading the lesson
        if (WaitsForLesson(mCore.GetOptions(), player, *fight)) battle.Fight.HoldsUntil = EXPLAINED;
        if (mCore.GetOptions().AreBattlesShort) battle.Finish();
        else {
            battle.Begin(fight->Fleet ? COUNTDOWN : RaidCountdown(player.Base));
            mCore.TellPlayer(player, BattleAddressLine(battle, fight->Fleet, player));
            if (out && OnBegin) OnBegin(player, *fight);
        }
    }
}

}  // namespace qd::server
