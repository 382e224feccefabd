#include "LocalServer/Requests.h"
#include "LocalServer/GatewaySession.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Base/Json.h"

namespace qd::server {

struct RequestRows {
    using Answer = std::optional<std::string>;          // JSON or nothing to say; none: refused
    struct Row {
        std::string_view Endpoint, Text;
        Answer (*Run)(GatewaySession& session, const Json& data) = nullptr;     // in place of the text
    };
    static const Row ROWS[];

    static std::string TextIn(const Json& data, const char* key) {
        return data.contains(key) && data[key].is_string() ? data[key].get<std::string>() : std::string();
    }
    static Answer GetSettings(GatewaySession& session, const Json&) { return session.GetPlayer().AccountSettings; }
    static Answer SetSettings(GatewaySession& session, const Json& data) {
        if (data.empty() || !session.Keep(session.GetPlayer().AccountSettings, data)) return {};
        return "";
    }
    static Answer StartPayment(GatewaySession& session, const Json& data) {
        const std::string sku = TextIn(data, "sku");
        if (sku.empty() || session.Server().GetRules().Payment == "nostart") return {};
        return WriteJson({{"topupid", 1}, {"responseid", 1}, {"developerPayload", ""}, {"sku", sku}});
    }
    static Answer AcceptReceipt(GatewaySession& session, const Json& data) {       // those of a real store are no good here
        Json receipt;
        const bool isOurs = TextIn(data, "signature") == "local" && ParseJson(TextIn(data, "receipt"), receipt) && receipt.is_object();
        if (!isOurs || session.Server().GetRules().Payment == "noreceipt") return {};
        return WriteJson({{"productid", TextIn(receipt, "productId")}, {"price", "4.99"}, {"logPurchase", false}});
    }
    // The player's base, and the one to which the other login leads, or an empty one.
    static Answer CompareBases(GatewaySession& session, const Json& data) {
        if (!data.contains("parameters") || data["parameters"].size() < 3) return {};
        const Json& parameters = data["parameters"];
        const Player* other = session.Server().GetWorld().Find(parameters[1].get<std::string>(), parameters[2].get<std::string>());
        Json bases;
        for (const Player* player : {static_cast<const Player*>(&session.GetPlayer()), other})
            bases[player ? ToText(player->Id) : "0"] = {{"nickname", player ? "Player " + ToText(player->Id) : ""}, {"level", 1}, {"planetId", player ? player->HomePlanet : 0}, {"totalCoins", 0}};
        return WriteJson(bases);
    }
    static Answer Link(GatewaySession& session, const Json& data) {
        World& world = session.Server().GetWorld();
        const std::string kind = TextIn(data, "auth_type"), credential = TextIn(data, "auth_data");
        Player* other = world.Find(kind, credential);
        Player* kept = TextIn(data, "keepingUserid") == ToText(session.GetPlayer().Id) ? &session.GetPlayer() : other;
        if (credential.empty() || !kept || TextIn(data, "keepingUserid") != ToText(kept->Id)) return {};
        world.Link(*kept, kind, credential);
        session.Server().SaveSoon(*kept);
        return "";
    }
    static std::string AvatarAddress(GatewaySession& session) { return session.Server().WebAddress() + "/avatars/player.png"; }
    static Answer GetAvatar(GatewaySession& session, const Json&) { return WriteJson({{"avatar", AvatarAddress(session)}, {"integ", "mock"}}); }
    static Answer GetAvatarUrl(GatewaySession& session, const Json&) { return WriteJson({{"avatarURL", AvatarAddress(session)}}); }
};
const RequestRows::Row RequestRows::ROWS[] = {
    {"get_settings", "", &GetSettings}, {"set_settings", "", &SetSettings},
    {"put_googlepayment", "", &StartPayment}, {"post_googlepayment", "", &AcceptReceipt},
    {"get_playeravatar", "", &GetAvatar}, {"get_playeravatarurl", "", &GetAvatarUrl},
    {"get_googleskus", R"({"skus":[{"sku":"coins_500"},{"sku":"coins_2500"}]})"},
    {"get_validlinks", R"({"validLinks":["fbid","gpid","zmid","stid","asid"]})"}, {"get_activelinks", R"({"activeLinks":[]})"},
    {"get_accountlink", "", &CompareBases}, {"put_accountlink", "", &Link},
    {"get_invites", R"({"code":"ABCD"})"}, {"post_helpshiftconfig", R"({"hmac":"local","app_id":"local","domain":"localhost"})"},
    {"put_authorisationcode", ""}, {"set_push", ""}, {"set_language", ""}, {"set_playeravatar", ""}, {"get_keepalive", ""},
};

proto::OBFrameworkApiResponse Requests::Handle(const proto::OBFrameworkApiMessage& request) {
    RequestRows::Answer answer;
    const auto row = std::ranges::find(RequestRows::ROWS, *request.endpointId, &RequestRows::Row::Endpoint);
    Json data;
    if (!ParseJson(*request.data, data) || !data.is_object()) data = Json::object();
    if (data.empty())
        for (const std::string& parameter : request.params) data["parameters"].push_back(parameter);
    if (row == std::end(RequestRows::ROWS)) mSession.Note("nobody answers the request " + (*request.endpointId).substr(0, 40));
    else answer = row->Run ? row->Run(mSession, data) : std::string(row->Text);

    proto::OBFrameworkApiResponse response;             // always one: the client waits without a limit
    response.correlationId = *request.correlationId;
    response.success = answer.has_value();
    response.data = answer.value_or("");
    return response;
}

}  // namespace qd::server
