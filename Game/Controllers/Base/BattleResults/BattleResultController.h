#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

class BattleResultController;
class BattleResultDescr;
struct BattleResultResponse {
    Ref<BattleResultController> Controller;
    int ScoreDelta;
    Ref<BattleResultDescr> Data;  // null: the report can't be read
};

// An entry of the player's battle log: who fought, and how the battle ended.
class BattleResultController : public BaseObjectController {
    using Text = std::string_view;
public:
    using ReportCall = CallWith<const BattleResultResponse&>;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    void OnPropertySet(Text name, const Value& value) override;

    // ---- Values of the entry; they can only be read until it is disposed ----

    std::string AttackerId() const { return ValueOf("attackerId"); }
    std::string WinnerId() const { return ValueOf("winnerId"); }
    std::string OpponentId() const { return ValueOf(CurrentPlayerWinner() ? "loserId" : "winnerId"); }
    // The opponent's player id. For a computer player it is the name, "Corvin_Hale", as many computer players share an
    // id.
    std::string Opponent() const;
    std::string OpponentName() const { return ValueOf(CurrentPlayerWinner() ? "loser" : "winner"); }
    bool CurrentPlayerAttacker() const { return IsCurrentPlayer(AttackerId()); }
    bool CurrentPlayerWinner() const { return IsCurrentPlayer(WinnerId()); }
    int TimeSince() const;  // seconds since the battle
    int NumberOfWinnerStars() const;
    bool IsComplete() const;  // the server has sent the whole entry

    // ---- The battle's report ----

    // Asks the server for the report. Returns the request's number, or an empty text if the request can't be sent.
    std::string RequestBattleReport(Ref<ReportCall> callback);
    void CancelBattleReportReq(Text responseId);
private:
    static constexpr Logger log = Log::GetLoggerForClass<BattleResultController>();
    static const LineTable<BattleResultController> EVENTS;
    static bool IsCurrentPlayer(Text id);
    void ResponseOnReport(LineSubject, Text responseId, int scoreDelta, RestOfLine report);
    std::string ValueOf(Text name) const { return Node().GetValueOrElse(name, ""); }

    struct PendingRequest {
        std::string ResponseId;
        Ref<ReportCall> Callback;
    };
    double mAgeToldAt = 0;
    std::vector<PendingRequest> mPendingRequests;
    inline static int sLastResponseId = 0;
};

}  // namespace qd
