#include "Game/Controllers/Base/BattleResults/BattleResultController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

const LineTable<BattleResultController> BattleResultController::EVENTS(
    {
        // the report of the battle, which is JSON, and the medals that it has brought
        {decltype(EVENTS)::On<&BattleResultController::ResponseOnReport>("blr")},
    },
    2);

bool BattleResultController::IsCurrentPlayer(Text id) { return id == Config::Inst().USER_ID; }

void BattleResultController::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    if (name == "timeSince") mAgeToldAt = TimeManager::GetTimeSeconds();
    if (IsDisposed() || (name != "winner" && name != "loser") || ValueOf(name) != "IVRA") return;
    Node().SetPlainText(name, ParticipantName("IVRA", Node().GetValueOrElse(std::string(name) + "AvId", 1)));
}

std::string BattleResultController::Opponent() const {
    const std::string id = OpponentId();
    std::string name = OpponentName();
    int number = 0;
    if (name.empty() || !FromText(id, number) || number >= PlayerResult::FIRST_PLAYER) return id;
    std::ranges::replace_if(name, [](char letter) { return !std::isalnum(static_cast<unsigned char>(letter)); }, '_');
    return name;
}

int BattleResultController::TimeSince() const {
    return Node().GetValueOrElse("timeSince", 0) + static_cast<int>(TimeManager::GetTimeSeconds() - mAgeToldAt);
}

int BattleResultController::NumberOfWinnerStars() const {
    const std::string stars = ValueOf("winnerStars");
    return stars.empty() ? 0 : static_cast<int>(std::ranges::count(stars, ';')) + 1;
}

bool BattleResultController::IsComplete() const {
    constexpr Text TOLD[] = {"winnerId", "loserId", "outcome", "attackerId"};
    return std::ranges::none_of(TOLD, [&](Text name) { return ValueOf(name).empty(); })
        && Node().GetValueOrElse("ver", -1) != -1;
}

std::string BattleResultController::RequestBattleReport(Ref<ReportCall> callback) {
    const Ref<BaseGatewayConnection> comms = IsDisposed() ? nullptr : Comms();
    if (!comms || !callback) {
        log.Remote("ERROR.BattleResultManager.RequestBattleReport",
            callback ? "Cannot get battle report for null or disposed controller"
                     : "A callback must be supplied when requesting battle report");
        return {};
    }
    const std::string responseId = ToText(++sLastResponseId);
    mPendingRequests.push_back({responseId, std::move(callback)});
    comms->RequestBattleLogDetailsRep(Id(), responseId);
    return responseId;
}

void BattleResultController::CancelBattleReportReq(Text responseId) {
    std::erase_if(mPendingRequests, [&](const auto& pending) { return pending.ResponseId == responseId; });
}

void BattleResultController::ResponseOnReport(LineSubject, Text responseId, int scoreDelta, RestOfLine report) {
    const auto found = std::ranges::find(mPendingRequests, responseId, &PendingRequest::ResponseId);
    if (found == mPendingRequests.end()) return;
    const Ref<ReportCall> callback = std::move(found->Callback);
    mPendingRequests.erase(found);
    callback->Process(
        {.Controller = this, .ScoreDelta = scoreDelta, .Data = BattleResultDescr::LoadFromJSON(report.Text)});
}

}  // namespace qd
