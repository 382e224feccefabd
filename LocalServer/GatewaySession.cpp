#include "LocalServer/GatewaySession.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Random.h"
#include "QDProto/Codec.h"
#include "QDProto/Lines.h"
#include <fmt/format.h>

namespace qd::server {

using proto::ActionHandler;
using proto::OBActions;

void GatewaySession::OnBytes(Stream& stream, std::string_view bytes) {
    if (mServer.GetRules().IsSilent) return;
    mFrames.Add(bytes);
    for (;;) {
        std::string problem;
        switch (DecodeDelimited(mFrames, Packing::PLAIN, mReceived, &problem)) {
            case FrameResult::MESSAGE: Handle(mReceived); break;
            case FrameResult::DROPPED: Note("a message can't be read: " + problem); break;
            case FrameResult::INCOMPLETE: return;
            case FrameResult::BROKEN:
                Note("the stream is broken: " + problem);
                return stream.Cut();
        }
    }
}

void GatewaySession::Note(std::string_view what) { mServer.GetTranscript().Add(fmt::format("- {}: {}", mPlayer ? mPlayer->Id : 0, what)); }

// ---- Messages ----

template <class Message> bool GatewaySession::Read(const proto::Action& action, Message& message) {
    std::string problem;
    if (!Decode(*action.payload, message, &problem)) return Note("a payload can't be read: " + problem), false;
    mServer.GetTranscript().Add("> " + ToText(message));
    return true;
}

template <class Message> void GatewaySession::Answer(OBActions id, const Message& message) {
    std::string bytes, packed, problem;
    if (!Encode(message, bytes, &problem)) return Note("an answer can't be written: " + problem);
    Pack(bytes, packed);
    SendAction(ActionHandler::ORBIVANE, static_cast<int>(id), packed);
    mServer.GetTranscript().Add("< " + ToText(message));
}

void GatewaySession::SendAction(ActionHandler handler, int id, std::string_view payload) {
    proto::Action action;
    action.handler = handler;
    action.actionId = id;
    if (!payload.empty()) action.payload = payload;
    action.timestamp = static_cast<uint64_t>(Clock::UnixMilliseconds());
    std::string frame;
    if (EncodeDelimited(action, frame)) Send(frame);
}

void GatewaySession::SendLines(std::string_view lines) {
    proto::OBBaseResponse response;
    response.msg = lines;
    Answer(OBActions::OB_BASE_RESPONSE, response);
}

void GatewaySession::SendBroadcast(int type, std::string_view text) {
    proto::OBPlayerBroadcastMessage message;
    message.type = type;
    message.text = text;
    Answer(OBActions::OB_PLAYER_BROADCAST_MESSAGE, message);
}

void GatewaySession::Handle(const proto::Action& action) {
    if (action.handler == ActionHandler::GATEWAY) return HandleGateway(action);
    if (action.handler != ActionHandler::ORBIVANE || !mPlayer) return Note("this is for nobody here, or too early");
    switch (static_cast<OBActions>(*action.actionId)) {
        case OBActions::OB_BASE_MESSAGE:
            if (proto::OBBaseMessage message; Read(action, message)) ForEachLine(*message.msg, [this](std::string_view line) { HandleBaseLine(line); });
            break;
        case OBActions::OB_FRAMEWORK_API_MESSAGE:
            if (proto::OBFrameworkApiMessage request; Read(action, request)) HandleRequest(request);
            break;
        case OBActions::OB_GATEWAY_PING: Answer(OBActions::OB_GATEWAY_PONG, proto::OBGatewayPong()); break;
        case OBActions::OB_LOG_GENERIC_EVENT: break;    // statistics
        default: Note("nobody answers action " + ToText(*action.actionId));
    }
}

void GatewaySession::HandleGateway(const proto::Action& action) {
    switch (static_cast<proto::Actions>(*action.actionId)) {
        case proto::Actions::PING: return SendAction(ActionHandler::GATEWAY, static_cast<int>(proto::Actions::PONG), {});
        case proto::Actions::DISCONNECT: return mStream->Close();
        case proto::Actions::AUTHENTICATE:
            if (proto::UserInfo user; Read(action, user)) SignIn(user);
            return;
        default: Note("nobody answers the gateway's action " + ToText(*action.actionId));
    }
}

// ---- Signing in ----

void GatewaySession::SignIn(const proto::UserInfo& user) {
    if (mServer.GetRules().Unanswered == "sign-in") return;
    proto::AuthenticationResponse response;
    const Rules& rules = mServer.GetRules();
    if (rules.LoginAnswer.empty() || rules.IsLoginAccepted) response.code = mPlayer ? REFUSED : FindPlayer(user, response);     // a connection is one player's
    if (!rules.LoginAnswer.empty()) response.code = rules.LoginAnswer;
    std::string payload;
    if (Encode(response, payload)) SendAction(ActionHandler::GATEWAY, static_cast<int>(proto::Actions::AUTHENTICATE_RESPONSE), payload);
    mServer.GetTranscript().Add("< " + ToText(response));
}

// Whoever isn't known yet becomes a new player. Answers with the code.
std::string GatewaySession::FindPlayer(const proto::UserInfo& user, proto::AuthenticationResponse& response) {
    World& world = mServer.GetWorld();
    const bool isGuest = *user.authType == "guestid";
    std::string credential = *user.authData;
    mPlayer = world.Find(*user.authType, credential);
    if (!mPlayer) {
        // A guest whose account is lost would be locked out for ever: the client keeps its token until the account is linked.
        if (isGuest) credential = MakeGuid();
        if (!credential.empty()) mPlayer = world.Add(*user.authType, credential);
        if (!mPlayer) return REFUSED;
        response.isNew = true;
        mServer.SaveSoon();
    }
    response.authenticated = true;
    response.playerid = ToText(mPlayer->Id);
    response.sessionId = MakeGuid();
    response.installTime = static_cast<int32_t>(mPlayer->InstallTime);
    if (const std::string node = mServer.TakeRedirect(); !node.empty()) response.redirectNodeId = node;
    return isGuest ? "LOGIN_SUCCESS_GUEST|" + credential : "LOGIN_SUCCESS";
}

// ---- The base's commands ----

// As one token run of a line, whose commas are joined again: what its signs are must not be in a text.
static std::string JsonForLine(std::string json) {
    for (const auto& [sign, written] : {std::pair<std::string_view, std::string_view>{"~", "\\u007e"}, {", ", "\\u002c "}})
        for (size_t at = 0; (at = json.find(sign, at)) != json.npos;) json.replace(at, sign.size(), written);
    return json;
}

// A player's settings have a limit.
bool GatewaySession::Keep(std::string& settings, const Json& changed) {
    std::string text = WriteJson(changed);
    if (text.size() > MAX_LINE) return false;
    settings = std::move(text);
    mServer.SaveSoon();
    return true;
}

struct BaseCommands {
    using Words = std::vector<std::string_view>;
    struct Row {
        std::string_view Word;
        void (*Run)(GatewaySession& session, const Words& words);
    };
    static const Row ROWS[];

    // "c ID WHAT,PARAMETER": to an object of the base.
    static void Order(GatewaySession& session, const Words& words) {
        int id = 0;
        if (!session.mHasJoined || !FromText(words[1], id)) return session.Note("an order that nobody can take");
        const Upgrades& upgrades = session.mServer.GetUpgrades();
        Base& base = session.mPlayer->Base;
        std::string lines;
        if (words[2] == "u" || words[2] == "u,1") lines = upgrades.Begin(base, id, words[2] != "u");
        else if (words[2] == "c,upgrade") lines = upgrades.Cancel(base, id);
        else if (words[2] == "a,upgrade") lines = upgrades.Hurry(base, id);
        else return session.Note("nobody knows the order " + std::string(words[2].substr(0, 20)));
        if (lines.empty()) return;
        session.SendLines(lines);
        session.mServer.SaveSoon();
        session.mServer.FollowWork();
    }
    static void Join(GatewaySession& session, const Words& words) {
        if (words.size() > 2) return Order(session, words);
        // Who joins is known from the sign-in: the number in the command may be an old one.
        session.mHasJoined = true;
        session.SendLines(fmt::format("r\nclsj,{}\nft,300\nabt,,\nista,0\n", JsonForLine(session.mPlayer->ClientSettings)) + session.mServer.GetRules().JoinLines);
    }
    static void View(GatewaySession& session, const Words& words) {
        if (!session.mHasJoined) return session.Note("a view before the base was joined");
        session.SendLines("v,0,v\n");
        if (words.size() > 1 && words[1] == "1") {
            session.mServer.FollowWork();
            session.mSeesBase = true;
            session.SendLines(session.mServer.GetUpgrades().LimitLines(session.mPlayer->Base) + BaseLines(*session.mPlayer));
        }
    }
    static void KeepSetting(GatewaySession& session, const Words& words) {         // "scs interface.volume,0.5"
        if (words.size() < 2) return;
        const std::string_view text(words[1].data(), words.back().data() + words.back().size() - words[1].data());
        const size_t comma = text.find(',');
        Json settings;
        if (comma == text.npos || !ParseJson(session.mPlayer->ClientSettings, settings)) return;
        settings[std::string(text.substr(0, comma))] = text.substr(comma + 1);
        session.Keep(session.mPlayer->ClientSettings, settings);
    }
    template <const char* ANSWER> static void Say(GatewaySession& session, const Words&) { session.SendLines(ANSWER); }
    static void SayNothing(GatewaySession&, const Words&) {}
    static constexpr char PONG[] = "#\n", NO_EVENTS[] = "vx\n", NO_ATTACKERS[] = "ral\n", TUTORIAL[] = "v,-1,gettut,1\n";
};
const BaseCommands::Row BaseCommands::ROWS[] = {
    {"c", &Join}, {"vb", &View}, {"scs", &KeepSetting},
    {"ping", &Say<PONG>}, {"rfe", &Say<NO_EVENTS>}, {"ral", &Say<NO_ATTACKERS>}, {"gettut", &Say<TUTORIAL>},
    {"cfe", &SayNothing}, {"dif", &SayNothing}, {"f", &SayNothing}, {"cbvi", &SayNothing}, {"bcn", &SayNothing},
};

void GatewaySession::HandleBaseLine(std::string_view line) {
    if (line.size() > MAX_LINE) return Note("a line is too long");
    const auto words = Split(line, ' ');
    if (mServer.GetRules().Unanswered == words[0]) return;
    const auto row = std::ranges::find(BaseCommands::ROWS, words[0], &BaseCommands::Row::Word);
    if (row != std::end(BaseCommands::ROWS)) row->Run(*this, words);
    else Note("nobody knows the command " + std::string(words[0].substr(0, 20)));
}

// ---- Requests with an answer ----

struct Requests {
    using Answer = std::optional<std::string>;          // JSON or nothing to say; none: refused
    struct Row {
        std::string_view Endpoint, Text;
        Answer (*Run)(GatewaySession& session, const Json& data) = nullptr;     // in place of the text
    };
    static const Row ROWS[];

    static std::string TextIn(const Json& data, const char* key) {
        return data.contains(key) && data[key].is_string() ? data[key].get<std::string>() : std::string();
    }
    static Answer GetSettings(GatewaySession& session, const Json&) { return session.mPlayer->AccountSettings; }
    static Answer SetSettings(GatewaySession& session, const Json& data) {
        if (data.empty() || !session.Keep(session.mPlayer->AccountSettings, data)) return {};
        return "";
    }
    static Answer StartPayment(GatewaySession& session, const Json& data) {
        const std::string sku = TextIn(data, "sku");
        if (sku.empty() || session.mServer.GetRules().Payment == "nostart") return {};
        return WriteJson({{"topupid", 1}, {"responseid", 1}, {"developerPayload", ""}, {"sku", sku}});
    }
    static Answer AcceptReceipt(GatewaySession& session, const Json& data) {       // those of a real store are no good here
        Json receipt;
        const bool isOurs = TextIn(data, "signature") == "local" && ParseJson(TextIn(data, "receipt"), receipt) && receipt.is_object();
        if (!isOurs || session.mServer.GetRules().Payment == "noreceipt") return {};
        return WriteJson({{"productid", TextIn(receipt, "productId")}, {"price", "4.99"}, {"logPurchase", false}});
    }
    // The player's base, and the one to which the other login leads, or an empty one.
    static Answer CompareBases(GatewaySession& session, const Json& data) {
        if (!data.contains("parameters") || data["parameters"].size() < 3) return {};
        const Json& parameters = data["parameters"];
        const Player* other = session.mServer.GetWorld().Find(parameters[1].get<std::string>(), parameters[2].get<std::string>());
        Json bases;
        for (const Player* player : {static_cast<const Player*>(session.mPlayer), other})
            bases[player ? ToText(player->Id) : "0"] = {{"nickname", player ? "Player " + ToText(player->Id) : ""}, {"level", 1}, {"planetId", player ? player->HomePlanet : 0}, {"totalCoins", 0}};
        return WriteJson(bases);
    }
    static Answer Link(GatewaySession& session, const Json& data) {
        World& world = session.mServer.GetWorld();
        const std::string kind = TextIn(data, "auth_type"), credential = TextIn(data, "auth_data");
        Player* other = world.Find(kind, credential);
        Player* kept = TextIn(data, "keepingUserid") == ToText(session.mPlayer->Id) ? session.mPlayer : other;
        if (credential.empty() || !kept || TextIn(data, "keepingUserid") != ToText(kept->Id)) return {};
        world.Link(*kept, kind, credential);
        session.mServer.SaveSoon();
        return "";
    }
    static std::string AvatarAddress(GatewaySession& session) { return session.mServer.WebAddress() + "/avatars/player.png"; }
    static Answer GetAvatar(GatewaySession& session, const Json&) { return WriteJson({{"avatar", AvatarAddress(session)}, {"integ", "mock"}}); }
    static Answer GetAvatarUrl(GatewaySession& session, const Json&) { return WriteJson({{"avatarURL", AvatarAddress(session)}}); }
};
const Requests::Row Requests::ROWS[] = {
    {"get_settings", "", &GetSettings}, {"set_settings", "", &SetSettings},
    {"put_googlepayment", "", &StartPayment}, {"post_googlepayment", "", &AcceptReceipt},
    {"get_playeravatar", "", &GetAvatar}, {"get_playeravatarurl", "", &GetAvatarUrl},
    {"get_googleskus", R"({"skus":[{"sku":"coins_500"},{"sku":"coins_2500"}]})"},
    {"get_validlinks", R"({"validLinks":["fbid","gpid","zmid","stid","asid"]})"}, {"get_activelinks", R"({"activeLinks":[]})"},
    {"get_accountlink", "", &CompareBases}, {"put_accountlink", "", &Link},
    {"get_invites", R"({"code":"ABCD"})"}, {"post_helpshiftconfig", R"({"hmac":"local","app_id":"local","domain":"localhost"})"},
    {"put_authorisationcode", ""}, {"set_push", ""}, {"set_language", ""}, {"set_playeravatar", ""}, {"get_keepalive", ""},
};

void GatewaySession::HandleRequest(const proto::OBFrameworkApiMessage& request) {
    Requests::Answer answer;
    const auto row = std::ranges::find(Requests::ROWS, *request.endpointId, &Requests::Row::Endpoint);
    Json data;
    if (!ParseJson(*request.data, data) || !data.is_object()) data = Json::object();
    if (data.empty())
        for (const std::string& parameter : request.params) data["parameters"].push_back(parameter);
    if (row == std::end(Requests::ROWS)) Note("nobody answers the request " + (*request.endpointId).substr(0, 40));
    else answer = row->Run ? row->Run(*this, data) : std::string(row->Text);

    proto::OBFrameworkApiResponse response;             // always one: the client waits without a limit
    response.correlationId = *request.correlationId;
    response.success = answer.has_value();
    response.data = answer.value_or("");
    Answer(OBActions::OB_FRAMEWORK_API_RESPONSE, response);
}

}  // namespace qd::server
