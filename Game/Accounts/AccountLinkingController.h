#pragma once
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Event.h"
#include "QDProto/Enumerations.h"

namespace qd {

// One of the bases between which the player chooses when two accounts are linked.
struct AccountBaseData {
    int Id = 0;  // the id of the base's player
    std::string Name;
    int Level = -1;
    int PlanetId = 0;
    int TotalCoins = 0;
    bool FreshAccount = false;    // the base was never placed on a map
    bool IsLocalAccount = false;  // the base of the player who is signed in
};

// Links the player's account with their login at another provider. If both logins have a base, the player can keep only
// one: `GetBaseComparison` loads both bases, and `StartAccountLinking` says which one stays. If a request gets no
// answer, no event is raised. Only the main thread may use this.
class AccountLinkingController : public Disposable {
    using Text = std::string_view;
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    explicit AccountLinkingController(FrameworkGatewayConnection& framework) : mFramework(&framework) {}
    // `platform` is the short name of a provider, such as "gpl" for Google Play. `authData` is the player's login
    // record at that provider.
    void GetBaseComparison(Text platform, Text authType, Text authData);
    void StartAccountLinking(Text keepingUserid, Text platform, Text authType, Text authData);

    Event<const std::vector<AccountBaseData>&> OnBaseComparisonReceived;
    Event<const FrameworkResponse&> OnAccountLinkComplete;  // if linking has failed, `OnError` is raised first
    Event<Text /*for the player*/, Text /*for the log*/> OnError;

    // Returns an empty list if any of the bases can't be read, since the player would otherwise believe that one
    // account has no base.
    static std::vector<AccountBaseData> ParseBaseDataFromJSON(Text data);
    // `data` is a JSON object. Returns its list of providers at `key`, or an empty list if there is none.
    static std::vector<proto::AuthPlatform> ParseFrameworkNetworkList(const char* key, Text data);
    static std::string LinkDocument(Text keepingUserid, Text platform, Text authType, Text authData);
private:
    static constexpr Logger log = Log::GetLoggerForClass<AccountLinkingController>();
    void ResponseOnBaseComparison(const FrameworkResponse& response);
    void ResponseOnAccountLink(const FrameworkResponse& response);
    WeakRef<FrameworkGatewayConnection> mFramework;
};

// Reports each step of linking an account, to find out where players give up.
namespace AccountLinkingAnalytics {

void LogAnalyticsData(std::string_view phase, std::string_view step, std::string_view data = {});
void LogFunnelStage_OpenDialog();
inline void LogFunnelStage_SelectNetwork(proto::AuthPlatform network) {
    LogAnalyticsData("step", "select_network", EnumName(network));
}
inline void LogFunnelStage_LoggedIn(proto::AuthPlatform network) {
    LogAnalyticsData("step", "logged_in", EnumName(network));
}
inline void LogFunnelStage_CompareBasesShown(std::string_view userids) {
    LogAnalyticsData("step", "compare_bases", userids);
}
inline void LogFunnelStage_EmptyRemoteAccount() { LogAnalyticsData("step", "empty_remote_account"); }
inline void LogFunnelStage_BaseSelected() { LogAnalyticsData("step", "base_selected"); }
inline void LogFunnelStage_ConfirmSelection() { LogAnalyticsData("step", "confirm_selection"); }
inline void LogFunnelStage_FinalUserConfirmation(std::string_view selectedId) {
    LogAnalyticsData("step", "final_user_confirmation", selectedId);
}
inline void LogFunnelStage_AccountLinkComplete(bool successful) {
    LogAnalyticsData("end", "account_link_complete", successful ? "True" : "False");
}
inline void LogFunnelStage_UserClose() { LogAnalyticsData("cancel", "close_account_linking"); }

}  // namespace AccountLinkingAnalytics
}  // namespace qd
