#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// A short time in which the player buys further attacks on an enemy that they have beaten. The server ends it, or the
// player does; either disposes it. Its dialog comes by itself, and reads all else in its node.
class BlitzController : public BaseObjectController {
    using Text = std::string_view;
public:
    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;

    const std::string& BattleId() const { return mBattleId; }
    float RemainingTime() const { return mOnLateResult ? 0 : mCurrentTimer.Remaining(); }  // seconds
    enum class Follows { A_BATTLE, ANOTHER };
    void Announce(Follows what);  // its dialog comes in a quiet moment
    bool OnBuy(bool isMultiple);  // false: it is over
    void OnClose();               // the player has enough
    // For a dialog that closes before the result of a bought attack has come: `tell` is called once it has. Until then
    // the client doesn't end the blitz.
    void TellLateResult(Ref<Call> tell) { mOnLateResult = std::move(tell); }

    Event<> OnTimerCompleted;   // its time is over; it ends a moment later
    Event<> OnServerCompleted;  // it ends now
    Event<> OnGetBuyResult;     // what an attack has brought is in "blitzed"
private:
    static constexpr Logger log = Log::GetLoggerForClass<BlitzController>();
    static const PropertyTable<BlitzController> PROPERTIES;
    void ResponseOnRemaining(int seconds);
    void Show(Follows what) const;
    void ResponseOnBattle(Text id) { mBattleId = id; }
    void ResponseOnHits(int hits);
    void TellResult();
    void WritePrices();  // "price" and "multiple.price", in coins, and "repairDiscount", in percent
    template <const char* LIST> void ResponseOnCount(int) { Node().ClearData(LIST); }  // its new items follow
    void OnTimerComplete();
    void OnNoAnswer();
    Countdown mCurrentTimer{*this, "timer"};
    std::string mBattleId;
    bool mServerDone = false, mHasResult = false;
    bool mHasEnough = false;  // the player has left, or the time is over
    Ref<Call> mOnLateResult;
};

}  // namespace qd
