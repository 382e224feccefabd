#include "LocalServer/Requests.h"
#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Base/Invites.h"
#include "LocalServer/GatewaySession.h"
#include "LocalServer/LocalServer.h"
#include "LocalServer/Store/Shop.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Images/ImageUpTo.h"
#include <fmt/format.h>

namespace qd::server {

struct RequestRows {
    using Answer = std::optional<std::string>;  // JSON or an empty text; without a value, the request is refused

    struct Row {
        std::string_view Endpoint, Text;
        // Computes the answer. Null: `Text` is the answer.
        Answer (*Run)(GatewaySession& session, const Json& data) = nullptr;
    };

    static const Row ROWS[];

    static std::string TextIn(const Json& data, const char* key) {
        return data.contains(key) && data[key].is_string() ? data[key].get<std::string>() : std::string();
    }

    static std::string Parameter(const Json& data, size_t index) {
        const Json parameters = data.value("parameters", Json());
        return parameters.is_array() && index < parameters.size() && parameters[index].is_string()
            ? parameters[index].get<std::string>()
            : std::string();
    }

    // Lists the ways to sign in that are linked to this player, or those that can still be linked.
    template <bool IS_LINKED> static Answer ListNetworks(GatewaySession& session, const Json&) {
        static constexpr std::pair<const char*, const char*> IDS[] = {
            {"fbg", "fbid"}, {"gpl", "gpid"}, {"zmp", "zmid"}, {"stm", "stid"}, {"aso", "asid"}};
        Json ids = Json::array();
        for (const auto& [network, id] : IDS)
            if (session.GetPlayer().Networks.contains(network) == IS_LINKED) ids.push_back(id);
        return WriteJson({{IS_LINKED ? "activeLinks" : "validLinks", ids}});
    }

    static Answer GetSettings(GatewaySession& session, const Json&) { return session.GetPlayer().AccountSettings; }

    static Answer SetSettings(GatewaySession& session, const Json& data) {
        if (data.empty() || !session.Keep(session.GetPlayer().AccountSettings, data)) return {};
        return "";
    }

    static Answer StartPayment(GatewaySession& session, const Json& data) {
        const std::string sku = TextIn(data, "sku");
        const bool isForSale = session.Server().GetCommunity().Get<Shop>().IsForSale(session.GetPlayer(), sku);
        if (!isForSale || session.Server().GetOptions().Payment == "nostart") return {};
        return WriteJson({{"topupid", 1}, {"responseid", 1}, {"developerPayload", ""}, {"sku", sku}});
    }

    // Accepts only receipts of the local server's own store, not of a real one.
    static Answer AcceptReceipt(GatewaySession& session, const Json& data) {
        Json receipt;
        const bool isOurs = TextIn(data, "signature") == "local" && ParseJson(TextIn(data, "receipt"), receipt)
            && receipt.is_object();
        if (!isOurs || session.Server().GetOptions().Payment == "noreceipt") return {};
        const std::string product = TextIn(receipt, "productId"), id = TextIn(receipt, "orderId");
        if (!session.Server().GetCommunity().Get<Shop>().TakeReceipt(session.GetPlayer(), product, id)) return {};
        return WriteJson({{"productid", product}, {"price", "0.00"}, {"logPurchase", false}});
    }

    // ---- Invitations: a code leads to the player who gave it ----

    static std::string InviteCode(const Player& player) { return fmt::format("{:X}", player.Id * 4049 + 65536); }

    static Player* Inviter(GatewaySession& session, std::string_view code) {
        for (const auto& player : session.Server().GetWorld().Players())
            if (player.get() != &session.GetPlayer() && EqualIgnoringCase(InviteCode(*player), code))
                return player.get();
        return nullptr;
    }

    static Answer GetInvites(GatewaySession& session, const Json&) {
        return WriteJson({{"code", InviteCode(session.GetPlayer())}});
    }

    static Answer CheckInvite(GatewaySession& session, const Json& data) {
        const Player* inviter = Inviter(session, Parameter(data, 0));
        if (!inviter) return {};
        return WriteJson({{"referringUserid", ToText(inviter->Id)}});
    }

    static Answer AcceptInvite(GatewaySession& session, const Json& data) {
        Player* inviter = Inviter(session, TextIn(data, "code"));
        Player& player = session.GetPlayer();
        if (!inviter || player.InvitedBy) return {};
        player.InvitedBy = inviter->Id;
        BaseChange own(player.Base, session.Server().GetDefinitions()),
            its(inviter->Base, session.Server().GetDefinitions());
        WelcomeInvited(own);
        ThankInviter(its);
        session.SendLines(own.Lines);
        session.Server().TellOtherDevices(session, own.Lines);
        session.Server().SaveSoon(player);
        session.Server().TellPlayer(*inviter, its.Lines);
        return "";
    }

    // The player wants to add another way to sign in, which may already lead to another base. Sends the data of both
    // bases, so that the player can choose one.
    static Answer CompareBases(GatewaySession& session, const Json& data) {
        if (Parameter(data, 2).empty()) return {};
        Player* other = session.Server().GetWorld().Find(Parameter(data, 1), Parameter(data, 2));
        if (other == &session.GetPlayer())
            other = nullptr;  // another device has already linked this sign-in to the player's base
        session.ComparedWith = other ? other->Id : 0;
        Json bases;
        for (Player* player : {&session.GetPlayer(), other}) {
            const Profile profile = player ? session.Server().GetCommunity().ProfileOf(player->Id, *player) : Profile();
            bases[ToText(profile.Id)] = {{"nickname", profile.Name}, {"level", profile.Level},
                {"planetId", player ? player->HomePlanet : 0}, {"totalCoins", player ? CoinsOf(session, *player) : 0}};
        }
        return WriteJson(bases);
    }

    static int CoinsOf(GatewaySession& session, Player& player) {
        return BaseChange(player.Base, session.Server().GetDefinitions()).Available("Coins");
    }

    static Answer Link(GatewaySession& session, const Json& data) {
        World& world = session.Server().GetWorld();
        const std::string kind = TextIn(data, "auth_type"), credential = TextIn(data, "auth_data");
        Player* other = world.Find(kind, credential);
        Player* kept = TextIn(data, "keepingUserid") == ToText(session.GetPlayer().Id) ? &session.GetPlayer() : other;
        if (credential.empty() || !kept || TextIn(data, "keepingUserid") != ToText(kept->Id)) return {};
        const bool endsOther = other && other != &session.GetPlayer();
        // Refuses if `CompareBases` was called, but hasn't shown the base of `other`.
        if (endsOther && session.ComparedWith.value_or(other->Id) != other->Id) return {};
        world.Link(*kept, kind, credential);
        kept->Networks.insert(TextIn(data, "platform"));
        // The kept base takes over the other base's sign-ins and coins.
        for (Player* given : {other, &session.GetPlayer()}) {
            if (!given || given == kept) continue;
            const std::vector<std::string> ways = std::exchange(given->Credentials, {});
            kept->Credentials.insert(kept->Credentials.end(), ways.begin(), ways.end());
            kept->Networks.merge(given->Networks);
            const Amounts coins{{"Coins", CoinsOf(session, *given)}};
            BaseChange from(given->Base, session.Server().GetDefinitions()),
                to(kept->Base, session.Server().GetDefinitions());
            from.Pay(coins);  // taken away first, so that a repeated request finds no coins
            to.Give(coins);   // the client has promised the player that the coins are kept
            session.Server().TellPlayer(*given, from.Lines);
            session.Server().TellPlayer(*kept, to.Lines);
            given->IsSaved = false;
            session.Server().EndOnOtherDevices(session, *given);
        }
        session.Server().SaveSoon(*kept);
        return "";
    }

    static Answer ListSkus(GatewaySession& session, const Json&) {
        Json skus = Json::array();
        for (const std::string& sku : session.Server().GetCommunity().Get<Shop>().Skus())
            skus.push_back({{"sku", sku}});
        return WriteJson({{"skus", skus}});
    }

    // ---- Pictures of players: files of the web server, an image for themselves and Base64 text for others ----

    static std::string AvatarPath(std::string_view player) { return fmt::format("/avatars/{}.png", player); }
    static std::string AvatarTextPath(std::string_view player) { return fmt::format("/avatars/{}.txt", player); }

    // Returns the address of a player's picture, or an empty text if there is none. A new picture gets a new address,
    // so that clients don't show the old one.
    static std::string AvatarAddress(
        GatewaySession& session, std::string_view player, std::string (*pathOf)(std::string_view player)) {
        const LocalServer& server = session.Server();
        int id = 0;
        std::string picture;
        if (!FromText(player, id) || server.WebFolder().empty()) return {};
        const std::string path = pathOf(ToText(id));
        if (!ReadFile(server.WebFolder() + path, picture)) return {};
        return fmt::format("{}{}?{:x}", server.WebAddress(), path, std::hash<std::string>()(picture));
    }

    static Answer GetAvatar(GatewaySession& session, const Json&) {
        return WriteJson(
            {{"avatar", AvatarAddress(session, ToText(session.GetPlayer().Id), &AvatarPath)}, {"integ", "mock"}});
    }

    static Answer GetAvatarUrl(GatewaySession& session, const Json& data) {
        const std::string player = Parameter(data, 0), folder = session.Server().WebFolder();
        std::string address = AvatarAddress(session, player, &AvatarTextPath), picture;
        const bool isOlder = address.empty() && !AvatarAddress(session, player, &AvatarPath).empty();
        if (isOlder && ReadFile(folder + AvatarPath(player), picture)
            && WriteFile(folder + AvatarTextPath(player), ToBase64(picture)))
            address = AvatarAddress(session, player, &AvatarTextPath);
        return WriteJson({{"avatarURL", address}});
    }

    // Tells all devices of the player which language is set now.
    static Answer SetLanguage(GatewaySession& session, const Json& data) {
        const std::string line = "v,0,lang," + TextIn(data, "language");
        session.SendLines(line);
        session.Server().TellOtherDevices(session, line);
        return "";
    }

    static Answer SetAvatar(GatewaySession& session, const Json& data) {
        constexpr size_t MOST_BYTES = 100'000;
        constexpr int LONGEST_SIDE = 100;
        const std::string folder = session.Server().WebFolder();
        std::string picture;
        Image image;
        const bool isGood = FromBase64(TextIn(data, "text"), picture) && picture.size() <= MOST_BYTES
            && ReadImageUpTo(LONGEST_SIDE, picture, image);
        if (folder.empty() || !isGood) return {};
        const std::string player = ToText(session.GetPlayer().Id);
        const bool isKept = WriteFile(folder + AvatarPath(player), picture)
            && WriteFile(folder + AvatarTextPath(player), ToBase64(picture));
        return isKept ? Answer("") : Answer();
    }
};

const RequestRows::Row RequestRows::ROWS[] = {
    // clang-format off
    {"get_settings", "", &GetSettings}, {"set_settings", "", &SetSettings},
    {"put_googlepayment", "", &StartPayment}, {"post_googlepayment", "", &AcceptReceipt},
    {"get_playeravatar", "", &GetAvatar}, {"get_playeravatarurl", "", &GetAvatarUrl},
    {"get_googleskus", "", &ListSkus},
    {"get_validlinks", "", &ListNetworks<false>}, {"get_activelinks", "", &ListNetworks<true>},
    {"get_accountlink", "", &CompareBases}, {"put_accountlink", "", &Link},
    // clang-format on
    {"get_friends", R"({"friends":[]})"},
    {"get_invites", "", &GetInvites},
    {"get_invitesstatus", "", &CheckInvite},
    {"put_invites", "", &AcceptInvite},
    {"post_helpshiftconfig", R"({"hmac":"local","app_id":"local","domain":"localhost"})"},
    {"put_authorisationcode", ""},
    {"set_push", ""},
    {"set_language", "", &SetLanguage},
    {"set_playeravatar", "", &SetAvatar},
    {"get_keepalive", ""},
};

proto::OBFrameworkApiResponse Requests::Handle(const proto::OBFrameworkApiMessage& request) {
    RequestRows::Answer answer;
    const auto row = std::ranges::find(RequestRows::ROWS, *request.endpointId, &RequestRows::Row::Endpoint);
    Json data;
    if (!ParseJson(*request.data, data) || !data.is_object()) {
        data = Json::object();
        if (!(*request.data).empty()) data["text"] = *request.data;
    }
    if (data.empty())
        for (const std::string& parameter : request.params) data["parameters"].push_back(parameter);
    const auto& others = mSession.Server().GetOptions().Requests;
    if (const auto other = others.find(*request.endpointId); other != others.end()) answer = other->second;
    else if (row == std::end(RequestRows::ROWS))
        mSession.Log("nobody answers the request " + (*request.endpointId).substr(0, 40));
    else answer = row->Run ? row->Run(mSession, data) : std::string(row->Text);

    // Always sent, since the client waits for this response without a time limit.
    proto::OBFrameworkApiResponse response;
    response.correlationId = *request.correlationId;
    response.success = answer.has_value();
    response.data = answer.value_or("");
    return response;
}

}  // namespace qd::server
