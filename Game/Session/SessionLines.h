#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Base/Disposable.h"
#include <map>

namespace qd {

class GatewaySession;
class MultiStageCallback;

// Handles the lines of the base's server that are for the session itself: settings, flags, texts, languages, and which
// variants of the definitions the player gets. Main thread.
class SessionLines : public Disposable {
    using Text = std::string_view;
public:
    explicit SessionLines(GatewaySession& session);
    // False when the line isn't for the session. Throws `BadLine`, and what the data tree throws for a value of the
    // wrong kind.
    bool Dispatch(Tokens line);

    // The player's group in a test of variants, or "default" if they are in none.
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
    void CheckDailyCoins(int /*time*/, int /*coins*/) {}  // the game no longer shows them

    void ResponseOnABConfig(Text dataGroups, Text otherGroups);
    void OnGameABDataLoaded();

    bool OnPersistentEvent(Tokens line);
    void OnLanguageChanged(Text code);
    void OnChatLanguageChanged(Text code);
    void OnNodeChanged(Text nodeId);
    bool OnMysteryBoxData(Tokens line);
    bool OverrideLootTable(Tokens line);

    WeakRef<GatewaySession> mSession;
    // empty until the server has told the groups
    std::optional<std::map<std::string, std::string, std::less<>>> mABTestDataConfig;
};

}  // namespace qd
