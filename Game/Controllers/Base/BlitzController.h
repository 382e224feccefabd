#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// A blitz: a short time in which the player can buy further attacks on an enemy who was just beaten. The server or the
// player ends the blitz, which disposes this object.
class BlitzController : public BaseObjectController {
    using Text = std::string_view;
public:
    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;

    const std::string& BattleId() const { return mBattleId; }
    float RemainingTime() const { return mOnLateResult ? 0 : mCurrentTimer.Remaining(); }  // seconds
    enum class AnnounceAfter { BATTLE, EARLIER_ATTACK };
    void Announce(AnnounceAfter what);  // opens the blitz's dialog as soon as the player isn't busy
    bool OnBuy(bool isMultiple);        // buys one or several attacks; false: the blitz is over
    void OnClose();
    // Call this if the dialog closes before the result of a bought attack has come. `tell` is called when the result
    // comes. The blitz doesn't end before that.
    void TellLateResult(Ref<Call> tell) { mOnLateResult = std::move(tell); }

    Event<> OnTimerCompleted;  // the time is over; the blitz ends a moment later
    Event<> OnServerCompleted;
    Event<> OnGetBuyResult;  // an attack is over; "blitzed" lists what the player has won
private:
    static constexpr Logger log = Log::GetLoggerForClass<BlitzController>();
    static const PropertyTable<BlitzController> PROPERTIES;
    void ResponseOnRemaining(int seconds);
    void Show(AnnounceAfter what) const;
    void ResponseOnBattle(Text id) { mBattleId = id; }
    void ResponseOnHits(int hits);
    void TellResult();
    void WritePrices();  // writes "price" and "multiple.price", in coins, and "repairDiscount", in percent
    // The server sends a list's length before its items, so the old items are removed here.
    template <const char* LIST> void ResponseOnCount(int) { Node().ClearData(LIST); }
    void OnTimerComplete();
    void OnNoAnswer();
    Countdown mCurrentTimer{*this, "timer"};
    std::string mBattleId;
    bool mServerDone = false, mHasResult = false;
    bool mIsEnding = false;  // the blitz ends after the next result: the player has left, or the time is over
    Ref<Call> mOnLateResult;
};

}  // namespace qd
