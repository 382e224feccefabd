#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/SupportInitData.h"
#include "Game/UIControllers/Chat/ChatColumn.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/Social/Letters/Conversations.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/Steps/Step.h"
#include <iostream>

namespace qd {
namespace {

std::string ReadTalk() {
    std::string talk;
    const auto trays = InterfaceRoot::All().front()->Object().GetAllInSubtree<ChatColumn>();
    EXPECT_EQ(trays.size(), 1u) << "the chat must be open";
    if (trays.empty()) return talk;
    for (const auto& row : trays.front()->Rows()) {
        const ChatMessageInfo& message = row->Line()->Shown();
        if (message.MessageType != ChatMessageType::Chat && message.MessageType != ChatMessageType::Macro
            && message.MessageType != ChatMessageType::BattleReplay)
            continue;  // only one of the clients shows such lines
        // skips the language at the beginning of the local server's translations, such as "(de) "
        const size_t from = message.IsTranslation() ? message.Body.find(' ') + 1 : 0;
        talk += fmt::format("{}: {}\n", message.Player.Name, message.Body.substr(from));
    }
    return talk;
}

// Checks that both clients show the same lines in their open tabs of the chat.
void CompareTalk(PlayedSteps& steps) {
    std::string there;
    const double end = Clock::Seconds() + 5;
    for (bool isFirst = true; isFirst || (there != ReadTalk() && Clock::Seconds() < end); isFirst = false) {
        steps.Game().Wait(0.1);
        there = steps.Friend().Play("print-chat");
        there.erase(0, there.find('\n') + 1);
    }
    EXPECT_EQ(ReadTalk(), there);
}

// Taps the last link in the chat with this text, such as a place or a battle.
void TapInTalk(GameRun& game, std::string_view part) {
    const SceneObject* newest = nullptr;
    for (ChatRow* row : InterfaceRoot::All().front()->Object().GetAllInSubtree<ChatRow>())
        row->Object().VisitSubtree(Inactive::SKIP, [&](SceneObject& object) {
            if (object.Name() == part && (!newest || object.Position().y < newest->Position().y)) newest = &object;
            return false;
        });
    ASSERT_TRUE(newest) << "no line of the chat has a part " << part;
    game.Tap(GameRun::PixelOf(*newest));
    game.RunFrames(20);
}

void Speak(GameRun& game, std::string_view channel, std::string_view text) {
    ChatChannelType tab;
    ASSERT_TRUE(FromText(channel, tab)) << channel << " is no channel";
    ChatChannels::Current()->SelectTab(tab);
    doors::Chat::Write(text);
    game.RunFrames(20);
    game.TapPart("Bottom/Send");
    game.RunFrames(20);
}

void Babble(GameRun& game, int count) {
    int said = 0;
    const double begin = Clock::Seconds();
    game.TakePace();
    game.RunUntil([&] {
        for (const double now = Clock::Seconds() - begin; said < now * count; ++said) {
            const std::string line = fmt::format(
                "chat client map_100 say b{}@{}:Stranger_{}@0:1@en@@Line {} of many, and {}", said, 5000 + said % 9,
                said % 9, said, std::string(static_cast<size_t>(said * 7 % 90), 'm'));
            game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendSocialLine(line); });
        }
        return said >= count * 10;
    });
    std::cout << game.TakePace().Text() << std::endl;
}

void SetNeighbours(GameRun& game) {
    game.Server->Change([](server::ServerOptions& options, server::World&) { options.HasNeighbours = true; });
}

void SetTime(GameRun& game, int day, float hour) {
    game.Server->Change([&](server::ServerOptions&, server::World&) { game.Server->GetCommunity().SetDay(day, hour); });
}

void JoinAlliance(GameRun& game, std::string_view alliance) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            game.Server->GetCommunity().HandleLine(*player, fmt::format("alli base join {}", alliance));
    });
}

void LeadAlliance(GameRun& game) {
    constexpr int TOLL_OFFICE = 12, NIGHT_SHIFT = 13, MEMBERS[] = {2005, 2003, 2007, 2020}, ASKING[] = {2038, 2018};
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Community& ring = game.Server->GetCommunity();
        server::Player& player = *world.Players().front();
        for (auto& [key, value] : player.Base.Find("PlayerInfo")->Values)
            if (key == "playerLevel") value = 5;
        ring.HandleLine(player, "alli base create Tin Whistles|TIN|0|en_US|We whistle while we build.");
        auto& alliances = ring.Get<server::Alliances>();
        server::AllianceRecord& own = *alliances.Find(player.Social.Alliance);
        for (const int member : MEMBERS) alliances.MoveCaptain(member, own.Id);
        for (const int who : ASKING) own.Requests.push_back({who, Clock::UnixMilliseconds()});
        ring.HandleLine(player, fmt::format("alli base stance {} 1 TEN Toll_Office", TOLL_OFFICE));
        ring.HandleLine(player, fmt::format("alli base stance {} 3 ZZZ Night_Shift", NIGHT_SHIFT));
    });
}

void FillAlliance(GameRun& game) {
    constexpr int MOST = 15;
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Community& ring = game.Server->GetCommunity();
        auto& alliances = ring.Get<server::Alliances>();
        const int own = world.Players().front()->Social.Alliance;
        for (const server::ComputerPlayer& person : ring.GetComputerPlayers().All()) {
            if (std::ssize(alliances.MembersOf(own)) >= MOST) break;
            if (alliances.AllianceOf(person.Id) != own) alliances.MoveCaptain(person.Id, own);
        }
    });
    game.JoinAnew();
}

void LoseAlliance(GameRun& game) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        game.Server->GetCommunity().Get<server::Alliances>().Leave(*world.Players().front(), "aki");
    });
}

void SetOwnRank(GameRun& game, int rank) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        auto& alliances = game.Server->GetCommunity().Get<server::Alliances>();
        const server::Player& player = *world.Players().front();
        auto* alliance = alliances.Find(player.Social.Alliance);
        ASSERT_TRUE(alliance) << "The player has no alliance";
        alliances.SetRank(*alliance, player.Id, static_cast<server::Alliances::Rank>(rank));
    });
}

void ChangeNotices(GameRun& game, std::string_view text) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Community& ring = game.Server->GetCommunity();
        server::Player& player = *world.Players().front();
        const auto* alliance = ring.Get<server::Alliances>().Find(player.Social.Alliance);
        ASSERT_TRUE(alliance) << "The player has no alliance";
        ring.HandleLine(player, fmt::format("alli base notice {} {}", alliance->NoticesTime, ToBase64(text)));
    });
}

void WriteLetters(GameRun& game, int count) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Community& ring = game.Server->GetCommunity();
        std::set<int> writers;
        for (const server::Conversation& old : ring.Record().Conversations) writers.insert(old.Second);
        int64_t ago = 0;
        const Json letters = ring.Read("Letters"), all = ring.Read("People");
        const Json& people = all.at("people");  // includes changes by the step "names"
        for (const Json& letter : letters.at("letters")) {
            const int id = *std::ranges::find(people, letter.at("from"), [](const Json& one) {
                return one.at("name");
            })->find("id");
            if (std::ssize(writers) >= count || !writers.insert(id).second) continue;
            const std::string text = letter.at("text");
            ring.Get<server::Conversations>().Send(id, world.Players().front()->Id, text);
            server::Conversation& written = ring.Record().Conversations.back();
            written.Date = written.Letters.back().Date -= ago;
            ago = 2 * ago + 900'000;
        }
    });
}

// Gives all players names of the greatest length. Only their last characters differ.
void NameAll(GameRun& game, std::string_view letters) {
    const auto make = [&](size_t most, int number) {
        std::string name;
        const std::string end = ToText(number);
        while (Utf16Length(name) + end.size() < most) name += letters;
        return std::string(Utf16Prefix(name, most - end.size())) + end;
    };
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        constexpr size_t PLAYER = 16, ALLIANCE = 24, TAG = 4, BOOKMARK = 20;
        server::Community& ring = game.Server->GetCommunity();
        for (const server::ComputerPlayer& person : ring.GetComputerPlayers().All())
            const_cast<server::ComputerPlayer&>(person).Name = make(PLAYER, person.Id % 100);
        server::MapPlan& plan = game.Server->GetPlan();
        for (int i = 0; i < plan.CountCaptains(); ++i)
            plan.Rename(server::MapPlan::FIRST_CAPTAIN + i, make(PLAYER, i + 1));
        for (server::AllianceRecord& alliance : ring.Record().Alliances)
            alliance.Name = make(ALLIANCE, alliance.Id % 100), alliance.Tag = make(TAG, alliance.Id % 100);
        for (const auto& player : world.Players())
            for (server::BaseObject& object : player->Base.Objects)
                for (auto& [key, value] : object.Values)
                    if (key == "name")
                        value = Value(make(object.Type == "Bookmark" ? BOOKMARK : PLAYER, object.Id % 100));
    });
    game.JoinAnew();
}

// The server fills the ranking with further players.
void FillBoards(GameRun& game, int count, int medals) {
    game.Server->Change([&](server::ServerOptions& options, server::World& world) {
        options.MinBoardRows = count;
        world.Players().front()->Social.Medals = medals;
    });
}

// Adds more friends than the local server allows, since other servers have other limits.
void Befriend(GameRun& game, int count) {
    int own = 0;
    game.Server->Change([&](server::ServerOptions&, server::World& world) { own = world.Players().front()->Id; });
    const int64_t now = Clock::UnixMilliseconds();
    game.Server->ForPlayers([&](server::GatewaySession& session) {
        for (int other = 7000; other < 7000 + count; ++other)
            session.SendSocialLine(fmt::format(
                "friend client {0}/{1} info 0;{0}:1:0:Captain:0||:1:0:0:{2};{1}:1:0:Friend_{1}:0||:{3}:0:0:{2};0;0;{2}",
                own, other, now, 1 + other % 20));
    });
}

void Gossip(GameRun& game) {
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            player->Social.Chat.Next = player->Social.Chat.Busy = player->Social.NextWork = 0;
    });
}

void SetLanguage(GameRun& /*game*/, std::string_view code) {
    Config::Inst().SetChatLanguage(code);
    doors::RootView::BaseComms()->SetChatLanguage(code);
}

void Translate(GameRun& game) {
    game.Server->Change([](server::ServerOptions& options, server::World&) {
        options.ChatTranslations = server::ServerOptions::Translations::AFTER;
    });
}

void SayAsChat(GameRun& game, std::string_view text) {
    game.Server->ForPlayers([line = fmt::format("chat client {}", text)](
                                server::GatewaySession& session) { session.SendSocialLine(line); });
}

void SayAsService(GameRun& game, const std::string& line) {
    game.Server->ForPlayers([line](server::GatewaySession& session) { session.SendSocialLine(line); });
}

const PlayedStep SOCIAL_ROWS[] = {
    {"other STEP…", "plays a step as a second player, with a client and a window of their own",
        [](PlayedSteps& steps, std::string_view step) { std::cout << steps.Friend().Play(step) << std::endl; }},
    {"twin STEP…", "plays a step on another device of the same player",
        [](PlayedSteps& steps, std::string_view step) { std::cout << steps.Twin().Play(step) << std::endl; }},
    {"people TAB", "opens the player's contacts: messages, friends or add",
        [](GameRun&, std::string_view tab) { PeopleInitData::Open(tab, ""); }},
    {"alliance TAB", "opens the player's alliance: overview, roster, requests, notices or diplomacy",
        [](GameRun&, std::string_view tab) { OpenDialog<AllianceInitData>(tab); }},
    {"support", "opens the form for messages to the game's makers", [](GameRun&) { OpenDialog<SupportInitData>(); }},
    {"person ID", "opens the dialog about a player; 1002 is the second",
        [](GameRun&, const std::string& id) { OpenDialog<PlayerInfoInitData>(id); }},
    {"lead-alliance",
        "the player leads an alliance with four members, two requests and two relations; play `reload` after it",
        LeadAlliance},
    {"fill-alliance", "fills the player's alliance with members; reloads the base", FillAlliance},
    {"leave-alliance", "removes the player from their alliance", LoseAlliance},
    {"alliance-rank NUMBER", "sets the player's rank in their alliance: 0 leader, 1 officer, 2 member", SetOwnRank},
    {"notices TEXT…", "changes the alliance's notices, as another member would", ChangeNotices},
    {"names LETTERS", "fills every name that a player can choose with these letters; reloads the base", NameAll},
    {"rankings COUNT MEDALS", "sets the length of the rankings, and the player's medals", FillBoards},
    {"letters COUNT", "so many neighbours have written in the last days; play `reload` after it", WriteLetters},
    {"friends COUNT", "gives the player so many friends", Befriend},
    {"neighbours", "lets the computer's captains speak, write and ask for help", SetNeighbours},
    {"date DAY HOUR", "sets the server's day of the month and hour; \"8 20\": a war begins", SetTime},
    {"join-alliance ALLIANCE", "joins an alliance, 11 to 15; 11 are the Lamp Lighters", JoinAlliance},
    {"gossip", "lets somebody speak in the chat, and members of the alliance ask for help", Gossip},
    {"print-chat", "prints the lines in the chat's open tab", [](GameRun&) { std::cout << ReadTalk(); }},
    {"same-chat", "fails unless the other client's tab shows the same lines", CompareTalk},
    {"tap-chat PART", "taps the newest Pin or Watch in the chat's lines", TapInTalk},
    {"say CHANNEL TEXT…", "writes into a tab of the chat: Sector, Planet, Alliance or Group", Speak},
    {"language CODE", "sets the language in which the player writes and reads the chat, such as de", SetLanguage},
    {"translations", "lets the chat's server translate", Translate},
    {"babble COUNT",
        "strangers write so many lines a second in the chat for ten seconds; prints how long frames worked", Babble},
    {"tell-chat LINE…", "sends the client a line of the chat's server: \"map_100 join ok\"", SayAsChat},
    {"tell-social LINE…", "sends the client a line of the social services: \"alli client msg 100 i,1,public,1\"",
        SayAsService},
};

}  // namespace

const StepTable SOCIAL_STEPS = {"Other players, alliances and the chat", SOCIAL_ROWS};

}  // namespace qd
