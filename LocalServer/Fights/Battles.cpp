#include "LocalServer/Fights/Battles.h"
#include "LocalServer/Fights/BattleSession.h"
#include "Platform/Base/Clock.h"

namespace qd::server {

RunningBattle::RunningBattle(const battle::Armoury& armoury, Setting setting)
    : Fight(armoury, setting.Seed), mSetting(std::move(setting)), mSnapshots(Fight, mSetting.MapId, mSetting.Middle),
      mRecording(mSetting.ReplayFolder) {}

RunningBattle::~RunningBattle() {
    for (BattleSession* guest : std::exchange(mGuests, {})) guest->End();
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
    Record();
}

double RunningBattle::SecondsLeft() const { return std::max(mBeginsAt - Clock::Seconds(), 0.0); }

void RunningBattle::Finish() {
    Record();
    while (!Fight.HasEnded()) Advance();
    mRecording.Save();
    mIsOver = true;
    if (mSetting.OnEnd) mSetting.OnEnd(*this);
}

void RunningBattle::Record() {  // what it begins with
    mState.Clear();
    mSnapshots.WriteWhole(mState);
    mRecording.Add(mState);
}

void RunningBattle::Advance() {
    constexpr double CALLS = 15;  // seconds
    if (mSetting.OnCall && Fight.Time() >= CALLS && !std::exchange(mHasCalled, true)) mSetting.OnCall(*this);
    Fight.Step();
    mState.Clear();
    mSnapshots.WriteStep(mState);
    mRecording.Add(mState);
}

void RunningBattle::Enter(BattleSession& guest) {
    mState.Clear();
    mSnapshots.WriteWhole(mState);
    if (SecondsLeft() > 0) mState.countdownTime = static_cast<uint32_t>(SecondsLeft() * 1000);
    mGuests.push_back(&guest);
    for (const BattleSession* other : mGuests)
        if (other->IsWatching()) other->WriteWatcher(mState.spectatorstates.Add(), true);
    guest.Send(mState);
    if (guest.IsWatching()) TellWatcher(guest, true);
    if (mAfter < LAST_SIGHT) return;  // else it was over before this one came
    mState.Clear();
    mSnapshots.WriteReport(mState, Replay());
    guest.Send(mState);
}

void RunningBattle::Leave(BattleSession& guest) {
    mGuests.remove(&guest);
    if (guest.IsWatching()) TellWatcher(guest, false);
}

bool RunningBattle::IsLedBy(int player) const {
    return std::ranges::any_of(
        mGuests, [player](const BattleSession* guest) { return !guest->IsWatching() && guest->Player() == player; });
}

void RunningBattle::TellWatcher(const BattleSession& guest, bool isHere) {
    mState.Clear();
    guest.WriteWatcher(mState.spectatorstates.Add(), isHere);
    SendToAll(mState, &guest);
}

void RunningBattle::SendToAll(const comms::BattleState& state, const BattleSession* except) {
    for (BattleSession* guest : std::list(mGuests))
        if (guest != except) guest->Send(state);
}

void RunningBattle::Step() {
    constexpr double GOODBYE = 30;  // seconds for who is slow to read the report
    mStepAt += battle::Battle::STEP;
    Advance();
    SendToAll(mState);
    if (Fight.HasEnded() && ++mAfter == 1 && mSetting.OnEnd) mSetting.OnEnd(*this);
    if (mAfter < LAST_SIGHT) return mNext.Set(mStepAt - Clock::Seconds(), [this] { Step(); });
    // The recording leaves out the report, which would end it at once when it is played.
    mRecording.Save();
    mState.Clear();
    mSnapshots.WriteReport(mState, Replay());
    SendToAll(mState);
    mNext.Set(GOODBYE, [this] { mIsOver = true; });
}

bool Battles::Load(const std::string& definitions, const std::string& webFolder, std::string& problem) {
    if (!webFolder.empty()) mReplayFolder = webFolder + "/replays";
    return mArmoury.Load(definitions, problem);
}

RunningBattle& Battles::Make(RunningBattle::Setting setting) {
    mBattles.remove_if([](const RunningBattle& battle) { return battle.IsOver(); });
    setting.Id = mNextId++;
    setting.ReplayFolder = mReplayFolder;
    return mBattles.emplace_back(mArmoury, std::move(setting));
}

RunningBattle* Battles::Find(std::string_view id) {
    const auto found = std::ranges::find_if(
        mBattles, [&](const RunningBattle& battle) { return ToText(battle.Id()) == id; });
    return found == mBattles.end() ? nullptr : &*found;
}

}  // namespace qd::server
