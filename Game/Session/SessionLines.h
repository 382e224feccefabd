#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Base/Disposable.h"
#include <map>

namespace qd {

class GatewaySession;
class MultiStageCallback;

// Handles the server's messages about the session itself: settings, flags, texts, languages, and the player's variants
// of the definitions. Each message is one line. Main thread.
class SessionLines : public Disposable {
    using Text = std::string_view;
public:
    explicit SessionLines(GatewaySession& session);
    // Returns false if the line doesn't belong to the session. Throws `BadLine` and the exceptions of the data tree.
    bool Dispatch(Tokens line);

    // The player's group in an A/B test, or "default" if they aren't in any.
    std::string GetABTestConfig(Text test) const;

private:
    static constexpr Logger log = Log::GetLoggerForClass<SessionLines>();
    static const LineTable<SessionLines> LINES, EVENTS;

    void OverrideString(Text key, Text value);
    void LoadServerSetting(Text key, const RestOfLine& value);
    void LoadServerSettings(const RestOfLine& json);
    void ResponseOnGameFlags(Tokens line);
    void ResponseOnRecentAttackers(Tokens line);
    void SetFreeTime(int seconds);
    void WritePlatformContext();
    void OnBaseConnected();
    void Ignore() {}
    // has no effect, as the game doesn't show daily coins any more
    void CheckDailyCoins(int /*time*/, int /*coins*/) {}

    void ResponseOnABConfig(Text dataGroups, Text otherGroups);
    void OnGameABDataLoaded();

    bool DispatchToMetrics(Tokens line);
    void OnLanguageChanged(Text code);
    void OnChatLanguageChanged(Text code);
    void OnNodeChanged(Text nodeId);
    bool OnMysteryBoxData(Tokens line);
    bool OverrideLootTable(Tokens line);

    WeakRef<GatewaySession> mSession;
    // Empty until the server has sent the groups.
    std::optional<std::map<std::string, std::string, std::less<>>> mABTestDataConfig;
};

}  // namespace qd
