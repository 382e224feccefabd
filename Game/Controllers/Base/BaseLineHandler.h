#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/LineTable.h"

namespace qd {

class BaseController;

// Handles the lines from the server that are about the base as a whole. It gets them from `BaseController`.
class BaseLineHandler {
    using Text = std::string_view;
public:
    explicit BaseLineHandler(BaseController& base) : mBase(base) {}
    bool Dispatch(Tokens line) { return LINES.Dispatch(*this, line); }
private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseLineHandler>();
    static const LineTable<BaseLineHandler> LINES, GLOBAL_EVENTS;

    void ResponseOnPowerDistance(int distance);
    void ResponseOnRefreshTime(int milliseconds);
    void ResponseOnAllDataSent();
    void ResponseOnDamageResistance(Text key, Text data);
    void ResponseOnDamageResistanceFailed(Text key);
    void ResponseOnAllBoxesOpened(Text opened, Text failed, std::optional<Text> items);
    void ResponseOnBoxesOpened(std::optional<int> opened, Text items, std::optional<int> failed);
    void ResponseOnTestBoxProbs(Text items);
    void ResponseOnNewsFeed(Tokens line);
    bool DispatchToObject(LineSubject object, Tokens line);
    bool DispatchEvent(LineSubject object, Tokens line);

    // Handle events of the base as a whole. In their lines, -1 stands in place of an object's id.
    void ResponseOnNotificationBlock(std::optional<Text> isBlocked);
    void ResponseOnLootTableOverrideComplete(std::optional<Text> table);
    void ResponseOnAntiAddictionKick();
    void ResponseOnAntiAddictionKickScheduled(
        int64_t untilKick, int64_t untilNotice, int64_t betweenNotices, int64_t longestPlay);
    void ResponseOnCombatStarted(Text battle) { log.Info("Combat started: ", battle); }
    void ResponseOnCombatCompleted(Text battle) { log.Info("Combat completed: ", battle); }
    void ResponseOnTutorialVersion(std::optional<int> version);
    void ResponseOnSkipButtonState(std::optional<int> state);
    void ResponseOnPostBattleSplash();
    void ResponseOnMetaDataComplete();
    void ResponseOnNeedRepair();
    bool DispatchToMissions(Tokens line);

    BaseController& mBase;
};

}  // namespace qd
