// Tests the alliance's dialog in the running client, while other players change things on the server.
#include "Game/Doors/Hud.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Text.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>
#include <map>

namespace qd {
namespace {

using server::Alliances;

// Ids of players on the local server, and of alliances that other players lead.
constexpr int JUN = 2003, MINA = 2005, OTTO = 2006, PIA = 2007, TOLL_OFFICE = 12, NIGHT_SHIFT = 13;

// The members of the player's alliance with their ranks, and its relations to other alliances.
struct Standing {
    std::map<int, int> Ranks, Stances;
    std::string Text() const {
        std::string text;
        for (const auto& [who, rank] : Ranks) text += fmt::format("{} has rank {}\n", who, rank);
        for (const auto& [whom, stance] : Stances) text += fmt::format("stance {} to {}\n", stance, whom);
        return text;
    }
};

// The player leads an alliance that only takes members on request.
class AllianceRun : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        ASSERT_TRUE(Game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
        OnServer([this](server::World& world) {
            for (auto& [key, value] : Player().Base.Find("PlayerInfo")->Values)
                if (key == "playerLevel") value = 5;
            Say("create Tin Whistles|TIN|0|en_US|We whistle");
            world.Add("test", "Ben");
        });
        ASSERT_TRUE(Game.RunUntil([] { return Number("instances.alliance.info.members") == 1; }));
    }

    // ---- The server ----

    void OnServer(const std::function<void(server::World& world)>& change) {
        Game.Server->Change([&](server::ServerOptions&, server::World& world) { change(world); });
    }
    server::Player& Player() const { return *Game.Server->GetWorld().Players().front(); }
    server::Player& Ben() const { return *Game.Server->GetWorld().Players().back(); }
    Alliances& All() const { return Game.Server->GetCommunity().Get<Alliances>(); }
    server::AllianceRecord& Own() const { return *All().Find(OwnId()); }
    int OwnId() const { return Player().Social.Alliance; }
    void Say(const std::string& order) const { Game.Server->GetCommunity().HandleLine(Player(), "alli base " + order); }
    void Bring(int who, Alliances::Rank rank) const {
        All().MoveCaptain(who, OwnId());
        if (All().RankOf(Own(), who) != rank) All().SetRank(Own(), who, rank);
    }
    Standing Now() {
        Standing now;
        OnServer([&](server::World&) {
            for (const int who : All().MembersOf(OwnId())) now.Ranks[who] = All().RankOf(Own(), who);
            now.Stances = Own().Stances;
        });
        return now;
    }
    void BeginAnew() {
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        OnServer([this](server::World&) {
            All().MoveCaptain(PIA, 0);
            Bring(JUN, Alliances::MEMBER), Bring(MINA, Alliances::MEMBER), Bring(OTTO, Alliances::OFFICER);
            if (All().RankOf(Own(), Player().Id) != Alliances::LEADER)
                All().SetRank(Own(), Player().Id, Alliances::LEADER);
            if (Own().Stances.contains(TOLL_OFFICE)) Say(fmt::format("stance {} 0 TEN Toll_Office", TOLL_OFFICE));
            Say(fmt::format("stance {} 3 ZZZ Night_Shift", NIGHT_SHIFT));
        });
        ASSERT_TRUE(Game.RunUntil([] {
            return Number("instances.alliance.info.members") == 4 && Number("instances.alliance.relations") == 0
                && Number("instances.alliance.friends") == 1 && Number("instances.alliance.player.rankLink.level") == 0;
        })) << Game.Log.Lines();
    }

    // ---- The client ----

    static int Number(std::string_view path) { return Context::Root().GetValueOrElse(path, -1); }

    // Finds a widget by its name, such as "Actions/Kick", or a label by its text. "Picker/Jun Okafor" is a label inside
    // of "Picker".
    static const SceneObject* Find(const std::string& what) {
        if (const SceneObject* part = InterfaceStage::Find(what)) return part;
        const size_t slash = what.rfind('/');
        const SceneObject* above = slash == what.npos ? &InterfaceRoot::All().front()->Object()
                                                      : InterfaceStage::Find(what.substr(0, slash));
        for (Label* label : above ? above->GetAllInSubtree<Label>() : std::vector<Label*>())
            if (label->ProcessedText() == what.substr(slash + 1)) return &label->Object();
        return nullptr;
    }
    void Await(const std::string& what) {
        ASSERT_TRUE(Game.RunUntil([&] { return Find(what) != nullptr; }, 5)) << what << " isn't in\n"
                                                                             << GameRun::Texts();
    }
    void Press(const std::string& what) {
        Await(what);
        Game.RunFrames(8);
        ASSERT_TRUE(Find(what)) << what << " has gone";
        Game.Tap(GameRun::PixelOf(*Find(what)));
    }
    void Open(std::string_view tab) {
        OpenDialog<AllianceInitData>(tab);
        Game.RunFrames(30);
    }

    GameRun Game;
};

}  // namespace

// While a question is open, members and alliances can be added, removed or reordered. The answer must still concern
// whom the question has named, or have no effect.
TEST_F(AllianceRun, AnswersApplyToTheNamedMemberOrAlliance) {
    Game.Server->Change(GameRun::NoLatency);
    const struct {
        std::string_view Name, Tab;
        std::vector<std::string> Presses;
        int Named;
        void (*Answer)(Standing& standing, int player);
    } QUESTIONS[] = {
        {"promote", "roster", {"Jun Okafor", "Actions/Promote"}, JUN, [](Standing& all, int) { all.Ranks[JUN] = 1; }},
        {"demote", "roster", {"Otto Renn", "Actions/Demote"}, OTTO, [](Standing& all, int) { all.Ranks[OTTO] = 2; }},
        {"remove", "roster", {"Jun Okafor", "Actions/Kick"}, JUN, [](Standing& all, int) { all.Ranks.erase(JUN); }},
        {"hand over", "roster", {"Jun Okafor", "Actions/Lead"}, JUN,
            [](Standing& all, int player) { all.Ranks[JUN] = 0, all.Ranks[player] = 1; }},
        {"step down", "roster", {"Captain", "Actions/StepDown", "AlliancePlayerPicker(Clone)/Jun Okafor"}, JUN,
            [](Standing& all, int player) { all.Ranks[JUN] = 0, all.Ranks[player] = 1; }},
        {"war", "diplomacy", {"Night Shift", "Actions/War"}, 0,
            [](Standing& all, int) { all.Stances[NIGHT_SHIFT] = 1; }},
    };
    const struct {
        std::string_view Name;
        std::function<void()> Run;
    } MOVES[] = {
        {"nothing happens", [] {}},
        {"others appear above the named ones",
            [this] {
                Bring(PIA, Alliances::OFFICER);
                Say(fmt::format("stance {} 3 TEN Toll_Office", TOLL_OFFICE));
            }},
        {"another member leaves", [this] { All().MoveCaptain(MINA, 0); }},
        {"the named members leave", [this] { All().MoveCaptain(JUN, 0), All().MoveCaptain(OTTO, 0); }},
    };

    for (const auto& question : QUESTIONS)
        for (const auto& move : MOVES) {
            SCOPED_TRACE(fmt::format("{}, while {}", question.Name, move.Name));
            BeginAnew();
            Open(question.Tab);
            for (const std::string& what : question.Presses) Press(what);
            ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("yes") != nullptr; }, 5)) << GameRun::Texts();
            OnServer([&](server::World&) { move.Run(); });
            Game.Wait(0.1);
            Standing expected = Now();
            if (!question.Named || expected.Ranks.contains(question.Named)) question.Answer(expected, Player().Id);
            Press("yes");
            Game.RunUntil([&] { return Now().Text() == expected.Text(); }, 1);
            EXPECT_EQ(Now().Text(), expected.Text());
        }
}

TEST_F(AllianceRun, ReopenedPagesShowNothingTwice) {
    const struct {
        std::string_view Tab;
        std::vector<std::pair<std::string_view, int>> Words;
    } PAGES[] = {
        {"overview", {{"Otto Renn", 1}, {"Upgrade: Ore mine", 1}}},
        {"roster", {{"Otto Renn", 1}, {"Mina Sarr", 1}, {"Captain", 2}}},
        {"help", {{"Upgrade: Ore mine", 2}}},
        {"requests", {{"Wants to join", 2}}},
        {"notices", {{"Kettles at nine", 1}}},
        {"feed", {{"Mina Sarr has joined the alliance.", 1}}},
        {"diplomacy", {{"Night Shift", 2}}},
    };
    const auto isWhole = [] {
        return !doors::Hud::IsLoadingScreenActive() && Number("instances.alliance.info.members") == 4
            && Number("instances.alliance.requests") == 1 && Number("hud.processesToHelp") == 1;
    };
    const auto fill = [this](server::World&) {
        Game.Server->GetCommunity().HandleLine(Ben(), "alli base ask " + ToText(OwnId()));
        All().AskForHelp(Player(), *Game.Server->GetCommunity().GetComputerPlayers().Find(JUN), "upgrade", "OreMineA");
    };
    const auto reload = [&] {
        Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,rv\n"); });
        EXPECT_TRUE(Game.RunUntil([] { return doors::Hud::IsLoadingScreenActive(); }, 5));
    };
    const struct {
        std::string_view Name;
        std::function<void()> Run;
    } WAYS[] = {
        {"the first time", [] {}},
        {"again", [] {}},
        {"after the dialog was closed", [] { UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO); }},
        {"after the player had left and come back",
            [&, this] {
                const int alliance = OwnId();
                OnServer([&](server::World&) { All().Leave(Player(), "alf"); });
                EXPECT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("Create one") != nullptr; }, 5));
                OnServer([&](server::World& world) {
                    All().Join(Player(), *All().Find(alliance));
                    All().SetRank(Own(), Player().Id, Alliances::LEADER), Bring(OTTO, Alliances::OFFICER);
                    fill(world);
                });
            }},
        {"after a reload", reload},
        {"after another reload", reload},
    };

    BeginAnew();
    OnServer([&](server::World& world) {
        Say("announce Kettles at nine");
        fill(world);
    });
    for (const auto& way : WAYS) {
        way.Run();
        ASSERT_TRUE(Game.RunUntil(isWhole, 15)) << way.Name << "\n" << Game.Log.Lines();
        for (const auto& page : PAGES) {
            SCOPED_TRACE(fmt::format("{}, {}", page.Tab, way.Name));
            Open(page.Tab);
            for (const auto& [word, expected] : page.Words) {
                const auto count = [&, word = word] {
                    const std::string texts = GameRun::Texts();
                    return std::ranges::count(Split(texts, '\n'), word);
                };
                Game.RunUntil([&, expected = expected] { return count() == expected; }, 2);
                EXPECT_EQ(count(), expected) << word << " in\n" << GameRun::Texts();
            }
        }
    }
}

// The player is the first one in the list.
TEST_F(AllianceRun, LeaderCanBecomeCaptain) {
    BeginAnew();
    Open("roster");
    Press("Pairs/Captain");
    EXPECT_TRUE(Game.RunUntil([] { return Number("instances.alliance.player.captain") == 1; }, 5)) << Game.Log.Lines();
}

// If the server doesn't answer within ten seconds, the player reads that and can give the order again. A late answer
// still counts.
TEST_F(AllianceRun, UnansweredOrdersEndAfterTenSeconds) {
    Game.Server->Change(GameRun::NoLatency);
    const auto answers = [this](std::string_view unanswered) {
        Game.Server->Change([&](server::ServerOptions& options, server::World&) { options.Unanswered = unanswered; });
    };
    const auto type = [this](std::string_view field, std::string_view text) {
        ASSERT_TRUE(Game.RunUntil([&] { return InterfaceStage::Find(field) != nullptr; }, 5)) << field;
        InterfaceStage::Find(field)->Get<InputField>()->SetValue(text);
    };
    const auto leave = [this] {
        if (OwnId()) OnServer([this](server::World&) { All().Leave(Player(), "alf"); });
        ASSERT_TRUE(Game.RunUntil(
            [] { return Context::Root().GetValueOrElse("instances.alliance.allianceId", "") == std::string("0"); }, 5));
    };
    const struct {
        std::string_view Tab;
        std::vector<std::string> Presses;  // what the player taps; the last tap gives the order
        std::string_view Button;           // the button that must work again afterwards
    } ORDERS[] = {
        {"roster", {"Jun Okafor", "Actions/Promote", "yes"}, "Actions/Promote"},
        {"roster", {"Otto Renn", "Actions/Demote", "yes"}, "Actions/Demote"},
        {"roster", {"Jun Okafor", "Actions/Captain"}, "Actions/Captain"},
        {"roster", {"Jun Okafor", "Actions/Lead", "yes"}, "Actions/Lead"},
        {"roster", {"Jun Okafor", "Actions/Kick", "yes"}, "Actions/Kick"},
        {"notices", {"EditAnnouncement", "Answers/Confirm"}, "EditAnnouncement"},
        {"notices", {"EditBoard", "Answers/Confirm"}, "EditBoard"},
        {"overview", {"Edit", "Changes/Public", "Answers/Accept"}, "Edit"},
        {"diplomacy", {"Night Shift", "Actions/War", "yes"}, "Actions/War"},
        {"join", {"Toll Office", "Foot/Ask"}, "Foot/Ask"},
        {"create", {"Found"}, "Found"},
        {"join", {"Night Shift", "Foot/Enter"}, "Foot/Enter"},
    };

    BeginAnew();
    OnServer([this](server::World&) {
        Game.Server->TellPlayer(Player(), fmt::format("i,{},playerLevel,4\n", Player().Base.Find("PlayerInfo")->Id));
    });
    for (const auto& order : ORDERS) {
        SCOPED_TRACE(fmt::format("{}, {}", order.Tab, order.Button));
        Game.Speed = 1;
        if (order.Tab == "join" || order.Tab == "create") leave();
        Open(order.Tab);
        if (order.Tab == "create") {
            type("NameField", "Die Krähen"), type("TagField", "ВОРН");
            ASSERT_TRUE(Game.RunUntil([] {
                return InterfaceStage::Find("Found")->Get<MultiStateButton>()->ButtonEnabled();
            })) << GameRun::Texts();
        }
        for (const std::string& what : order.Presses) {
            Await(what);  // until the last step, the server still answers
            if (what == order.Presses.back()) answers("alli");
            Press(what);
            if (what == "EditBoard") type("LongInput", "One\n\nTwo");
        }
        Game.Speed = 20;
        ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("No answer yet") != nullptr; }, 10))
            << GameRun::Texts();
        Game.Speed = 1;
        answers("");
        Press("OK");
        ASSERT_TRUE(Game.RunUntil(
            [&] {
                const SceneObject* button = InterfaceStage::Find(order.Button);
                return button && button->Get<MultiStateButton>()->ButtonEnabled();
            },
            5));
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    }
    OnServer([this](server::World&) { Say("join " + ToText(NIGHT_SHIFT)); });
    EXPECT_TRUE(Game.RunUntil([] { return Number("instances.alliance.info.members") > 4; }));
}

// The first alliance in the list isn't open to everybody, and robs its neighbours. New players must be shown another
// one.
TEST(Alliances, NewPlayersAreShownAnOpenAlliance) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("level 5; alliance join; wait 1; reads Toll Office; reads We dig while you sleep; lacks Ask to join");
}

// If the player is interrupted while founding an alliance, the form must still be filled in later, even in the next
// session.
TEST(Alliances, InterruptedFoundingKeepsItsForm) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "bridge 3; level 5; close; alliance create; wait 1; enter NameField Tin Whistles; enter TagField TIN;"
        "tap Others/Public; tap Others/Language; wait 1; tap Deutsch; wait 1; close; reload; wait 1; close;"
        "alliance create; wait 1; reads Deutsch; tap Create it; reads Request to join · Deutsch");
}

}  // namespace qd
