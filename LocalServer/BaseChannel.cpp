#include "LocalServer/BaseChannel.h"
#include "LocalServer/Base/Hunt.h"
#include "LocalServer/Base/News.h"
#include "LocalServer/Base/Orders.h"
#include "LocalServer/Base/ReleaseNotes.h"
#include "LocalServer/Base/Ships.h"
#include "LocalServer/GatewaySession.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {

// Sends lines about the base. Lines with news begin with "vp", but a client ignores these until it has asked for older
// news. Until then, they are sent as ordinary lines, which begin with "v".
void BaseChannel::Tell(std::string lines) {
    for (size_t at = 0; !mHasNews && (at = lines.find("vp,", at)) != lines.npos; ++at)
        if (at == 0 || lines[at - 1] == '\n') lines.replace(at, lines.find('|', at) - at + 1, "v");
    mSession.SendLines(lines);
}

// Limits how long a client may play. The client warns the player every 5 minutes, from 15 minutes before the end.
void BaseChannel::LimitPlayTime() {
    constexpr int64_t MINUTE = 60000;
    const double minutes = mSession.Server().GetOptions().PlayMinutes;
    if (minutes <= 0 || mPlayTime.IsSet()) return;
    const int64_t whole = std::llround(minutes * MINUTE);
    mSession.SendLines(
        fmt::format("v,-1,aadcs,{},{},{},{}\n", whole, std::max<int64_t>(whole - 15 * MINUTE, 0), 5 * MINUTE, whole));
    mPlayTime.Set(minutes * 60, [this] { mSession.SendLines("v,-1,aadc\n"); });
}

// Announces maintenance 15 minutes before it begins. In the last 5 minutes, the client asks players not to begin a
// battle.
void BaseChannel::TellMaintenance() const {
    const BaseObject* announcer = mSession.GetPlayer().Base.Find("MaintenanceAnnouncer");
    const int64_t seconds = (mSession.Server().GetOptions().MaintenanceAt - Clock::UnixMilliseconds()) / 1000;
    if (announcer && seconds > 0)
        mSession.SendLines(fmt::format("i,{0},active,1\ni,{0},disconnect,1\nv,{0},mt,{1},{2},{3}\n", announcer->Id,
            seconds - 15 * 60, seconds - 5 * 60, seconds));
}

Base& BaseChannel::OwnBase() const {
    Base& base = mSession.GetPlayer().Base;
    base.Device = mDevice;
    return base;
}

void BaseChannel::DropDesigns() const { DropDrafts(OwnBase()); }

void BaseChannel::HandleOrder(std::string_view line) {
    if (!mHasJoined) return mSession.Log("an order before the base was joined");
    LocalServer& server = mSession.Server();
    // If the computer was asleep, no timer has ended the work that is due.
    if (mSession.GetPlayer().NextEnd <= Clock::UnixMilliseconds()) server.RunDueWork();
    if (server.GetCommunity().HandleOrder(mSession.GetPlayer(), line)) return;
    const std::string lines = server.GetBaseRules().Run(OwnBase(), line);
    KeepNews(mSession.GetPlayer(), lines);
    if (!lines.empty()) Tell(lines);
    server.TellOtherDevices(mSession, lines);
    server.SaveSoon(mSession.GetPlayer());
    server.RunDueWork();
    server.GetCommunity().RunDueWorkSoon();
}

struct BaseCommands {
    struct Row {
        std::string_view Word;
        void (*Run)(BaseChannel& channel, const Words& words, std::string_view line);
    };

    static const Row ROWS[];

    static void Join(BaseChannel& channel, const Words& words, std::string_view line) {
        if (words.size() > 2) return channel.HandleOrder(line);
        // The player is known from the sign-in. The player's number in this command may be outdated.
        channel.mHasJoined = true;
        GatewaySession& session = channel.mSession;
        session.SendLines(fmt::format("r\nclsj,{}\nft,{}\nabt,,\n", JsonForLine(session.GetPlayer().ClientSettings),
                              Definitions::FREE_SECONDS)
            + session.Lessons().TutorialLine() + session.Server().GetOptions().JoinLines);
    }

    static void View(BaseChannel& channel, const Words& words, std::string_view) {
        GatewaySession& session = channel.mSession;
        if (!channel.mHasJoined) return session.Log("a view before the base was joined");
        session.SendLines("v,0,v\n");
        if (words.size() < 2 || words[1] != "1") return;
        session.SendLines(fmt::format("cnfs,{0},{0}/unread\n", session.Server().PageAddress() + "/page/community"));
        session.Server().RunDueWork();
        TellNewestNote(session.GetPlayer().Base);
        BaseChange base(channel.OwnBase(), session.Server().GetDefinitions());
        UpdateHunt(base, session.Server().GetPlan());
        session.Server().TellPlayer(session.GetPlayer(), base.Lines);
        channel.mIsShown = true;
        session.SendLines(session.Server().GetBaseRules().Show(session.GetPlayer())
            + session.Server().GetBattles().Lines(session.GetPlayer())
            + session.Server().GetMaps().EventLines(session.GetPlayer())
            + session.Server().GetMaps().UnrestLines(session.GetPlayer()) + HuntLines(base));
        channel.LimitPlayTime();
        channel.TellMaintenance();
        session.Server().SaveSoon(session.GetPlayer());  // showing the base may have changed its limits and missions
        session.OnBaseShown();
        session.Lessons().Begin();
    }

    // "scs interface.volume,0.5" stores a setting of the client.
    static void KeepSetting(BaseChannel& channel, const Words& words, std::string_view line) {
        if (words.size() < 2) return;
        const std::string_view text = line.substr(words[0].size() + 1);
        const size_t comma = text.find(',');
        std::string& kept = channel.mSession.GetPlayer().ClientSettings;
        Json settings;
        if (comma == text.npos || !ParseJson(kept, settings)) return;
        settings[std::string(text.substr(0, comma))] = text.substr(comma + 1);
        if (!channel.mSession.Keep(kept, settings)) return;
        channel.mSession.Server().TellOtherDevices(channel.mSession, fmt::format("cls,{}\n", text));
    }

    // "iq PLAYER player" or "iq PLAYER resources" asks about another player. Even for an unknown player the client
    // waits for an answer.
    static void Ask(BaseChannel& channel, const Words& words, std::string_view) {
        GatewaySession& session = channel.mSession;
        int id = 0;
        if (words.size() < 3 || !FromText(words[1], id)) return session.Log("a question without a player");
        Player* player = session.Server().GetWorld().Find(id);
        Json answer = Json::object();
        const int planet = session.GetMaps().Planet();
        const Profile profile = session.Server().GetCommunity().ProfileOf(id, session.GetPlayer(), planet);
        if (words[2] == "player" && profile.Id) {
            answer = {{"playerName", profile.Name}, {"playerVIPRank", profile.VipRank}, {"playerLevel", profile.Level},
                {"playerRatingScore", profile.Medals}, {"metaId", profile.Home}, {"allianceId", profile.AllianceId},
                {"allianceTag", profile.AllianceTag}, {"allianceName", profile.AllianceName}};
        } else if (words[2] == "resources") {
            answer["data"] = Json::object();
            for (const char* resource : {"Ore", "Rads", "Zyn", "Void", "Amber"})
                if (const BaseObject* held = player ? player->Base.Find(resource) : nullptr)
                    answer["data"][resource] = NumberIn(held->Values, "cur");
            const std::string captain = session.Server().GetMaps().FoeAt(planet, id);
            for (const BoxItem& item : session.Server().GetDefinitions().LootOf(captain))
                answer["data"][item.Type] = item.Most;
        }
        session.SendSocialLine(fmt::format("bproxy client {} rsp {} {}", id, words[2], WriteJson(answer)));
    }

    // "qn NAME" asks whether a name is free, and "cn NAME" takes it. The names of other players, also of those played
    // by the server, can't be taken.
    static void ChooseName(BaseChannel& channel, const Words& words, std::string_view line) {
        if (words.size() < 2) return channel.HandleOrder(line);
        GatewaySession& session = channel.mSession;
        const std::string name = WithBlanks(words[1]);
        const auto has = [&](std::string_view other) { return EqualIgnoringCase(other, name); };
        const bool isTaken = std::ranges::any_of(
                                 session.Server().GetCommunity().GetComputerPlayers().All(), has, &ComputerPlayer::Name)
            || std::ranges::any_of(session.Server().GetWorld().Players(),
                [&](const auto& one) { return one->Id != session.GetPlayer().Id && has(PlayerName(one->Base)); });
        if (!isTaken) {
            const std::string before(PlayerName(session.GetPlayer().Base));
            channel.HandleOrder(line);
            if (PlayerName(session.GetPlayer().Base) != before)
                session.Server().GetCommunity().Rename(session.GetPlayer());
            return;
        }
        session.SendLines(words[0] == "qn" ? fmt::format("v,-1,qn,{},0\n", words[1]) : "v,0,ad,name\n");
    }

    // Nobody can sign in to this base afterwards.
    static void DeleteAccount(BaseChannel& channel, const Words& words, std::string_view) {
        GatewaySession& session = channel.mSession;
        std::string text;
        Json payload;
        if (words.size() < 2 || !FromBase64(words[1], text) || !ParseJson(text, payload) || !payload.is_object()
            || payload.value("userID", Json()) != ToText(session.GetPlayer().Id))
            return session.Log("an account is to be deleted that isn't the player's");
        session.GetPlayer().Credentials.clear();
        session.Server().SaveSoon(session.GetPlayer());
        session.Server().EndOnOtherDevices(session, session.GetPlayer());
    }

    // The client looks for a map with a certain type of fleet. The last word of the line is this type. Without an
    // answer, the client tells the player after a while that there is no such fleet.
    static void LocateFleet(BaseChannel& channel, const Words& words, std::string_view) {
        GatewaySession& session = channel.mSession;
        const int map = session.Server().GetMaps().FindMapWithEnemy(session.GetPlayer(), words.back());
        if (map)
            session.SendMapLines(
                map, fmt::format("{},{},{},0\n", words[0] == "ftb" ? "ftf" : "fttagf", map, words.back()));
    }

    // "esft MAP" asks for the enemies in the sector of an event.
    static void ListTargets(BaseChannel& channel, const Words& words, std::string_view) {
        int map = 0;
        if (words.size() < 2 || !FromText(words[1], map)) return channel.mSession.Log("targets of no sector");
        channel.mSession.SendLines(channel.mSession.Server().GetMaps().TargetsLine(map));
    }

    // "lb PLAYER" asks where that player's base is
    static void LocateBase(BaseChannel& channel, const Words& words, std::string_view) {
        GatewaySession& session = channel.mSession;
        int id = 0;
        if (words.size() > 1 && FromText(words[1], id))
            session.SendLines(session.Server().GetMaps().BaseLine(session.GetMaps().Planet(), id));
    }

    // "qwt NOTE DIRECTION" asks for the release note before or after NOTE.
    static void ShowReleaseNote(BaseChannel& channel, const Words& words, std::string_view) {
        GatewaySession& session = channel.mSession;
        int direction = 0;
        if (words.size() < 3 || !FromText(words[2], direction))
            return session.Log("a question for news without a direction");
        session.SendLines(NoteLines(session.GetPlayer().Base, words[1], direction));
        session.Server().SaveSoon(session.GetPlayer());
    }

    // Sends the last battle against each attacker of the base, and how often each has attacked.
    static void ListAttackers(BaseChannel& channel, const Words&, std::string_view) {
        std::map<std::string_view, std::pair<int, int>> attackers;
        for (const BaseObject& object : channel.mSession.GetPlayer().Base.Objects) {
            if (object.Type != "BattleResult"
                || TextIn(object.Values, "attackerId") == ToText(channel.mSession.GetPlayer().Id))
                continue;
            auto& [last,
                count] = attackers[TextIn(object.Values, TextIn(object.Values, "outcome") == "0" ? "winner" : "loser")];
            last = object.Id;
            ++count;
        }
        std::string line = "ral";
        for (const auto& [name, times] : attackers) line += fmt::format(",{}:{}", times.first, times.second);
        channel.mSession.SendLines(line + "\n");
    }

    static void ShowNews(BaseChannel& channel, const Words&, std::string_view) {
        channel.mHasNews = true;
        channel.mSession.SendLines(NewsLines(channel.mSession.GetPlayer()));
    }

    static void ForgetNews(BaseChannel& channel, const Words&, std::string_view) {
        EndNews(channel.mSession.GetPlayer());
        // Tells the player about damaged save files. This isn't done earlier, since the client closes all message boxes
        // while it opens the view of the base.
        channel.mSession.Server().TellDamage();
        channel.mSession.Server().SaveSoon(channel.mSession.GetPlayer());
    }

    // The client asks for changes to loot tables or to resistances, and the server has none.
    template <const char* ANSWER> static void SayNone(BaseChannel& channel, const Words& words, std::string_view) {
        if (words.size() > 1) channel.mSession.SendLines(fmt::format("{},{}\n", ANSWER, words[1]));
    }

    template <const char* ANSWER> static void Say(BaseChannel& channel, const Words&, std::string_view) {
        channel.mSession.SendLines(ANSWER);
    }

    static void SayNothing(BaseChannel&, const Words&, std::string_view) {}

    static constexpr char PONG[] = "#\n", TUTORIAL[] = "v,-1,gettut,1\n", NO_OVERRIDE[] = "v,-1,ltoc",
                          NO_RESISTANCE[] = "drdf";
};

const BaseCommands::Row BaseCommands::ROWS[] = {
    {"c", &Join},
    {"vb", &View},
    {"scs", &KeepSetting},
    {"ping", &Say<PONG>},
    {"rfe", &ShowNews},
    {"qwt", &ShowReleaseNote},
    {"ral", &ListAttackers},
    {"delacc", &DeleteAccount},
    {"qn", &ChooseName},
    {"cn", &ChooseName},
    {"gettut", &Say<TUTORIAL>},
    {"iq", &Ask},
    {"lto", &SayNone<NO_OVERRIDE>},
    {"drd", &SayNone<NO_RESISTANCE>},
    {"ftb", &LocateFleet},
    {"fttag", &LocateFleet},
    {"lb", &LocateBase},
    {"esft", &ListTargets},
    {"cfe", &ForgetNews},
    {"dif", &SayNothing},
    {"f", &SayNothing},
    {"cbvi", &SayNothing},
    {"bcn", &SayNothing},
};

void BaseChannel::Handle(std::string_view line) {
    if (line.size() > GatewaySession::MAX_LINE) return mSession.Log("a line is too long");
    const Words words = Split(line, ' ');
    if (mSession.Server().GetOptions().Unanswered == words[0]) return;
    if (mHasJoined && mSession.Lessons().Take(words)) return;
    const auto row = std::ranges::find(BaseCommands::ROWS, words[0], &BaseCommands::Row::Word);
    if (row != std::end(BaseCommands::ROWS)) row->Run(*this, words, line);
    else if (BaseRules::IsOrderForBase(words[0])) HandleOrder(line);
    else if (mHasJoined && mSession.Server().GetCommunity().HandleLine(mSession.GetPlayer(), line)) return;
    else mSession.Log("nobody knows the command " + std::string(words[0].substr(0, 20)));
}

}  // namespace qd::server
