// Whatever the player has set must be stored on the server, no matter how the dialog is closed.
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Session.h"
#include "Game/UIControllers/Common/Controls/SmallControls.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Event/InputMap.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneServices.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Slider.h"
#include "Platform/Widgets/TextureWidget.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

SceneObject& Interface() { return InterfaceRoot::All().front()->Object(); }

// Changes all settings on a page in the same way as a player, and returns their new values.
std::map<std::string, std::string> ChangeAll() {
    std::map<std::string, std::string> set;
    for (ToggleSwitch* one : Interface().GetAllInSubtree<ToggleSwitch>()) one->OnButtonClick();
    for (Slider* one : Interface().GetAllInSubtree<Slider>()) {
        one->SetValue(one->GetValue() > 0.5f ? 0.25f : 0.75f);
        one->OnDragFinished.Raise();
    }
    for (const ToggleSwitch* one : Interface().GetAllInSubtree<ToggleSwitch>())
        // leaves out the switch for the window, and the one that changes all others
        if (one->Key() != "fullscreen" && one->Key() != "all")
            set[one->Key()] = ClientSettingsManager::Inst().HasSetting(one->Key())
                ? ToText(ClientSettingsManager::Inst().GetSettingBoxed(one->Key()))
                : ToText(one->State());
    return set;
}

struct AskedSupport : SupportSdk {
    void Install(std::string_view, std::string_view) override {}
    bool SignIn(std::string_view, std::string_view) override { return KnowsPlayer; }
    void SignOut() override {}
    void SetLanguage(std::string_view) override {}
    std::optional<std::string> ShowQuestions() override { return ++Shown, std::nullopt; }
    std::optional<std::string> ShowConversation() override { return std::nullopt; }
    int Shown = 0;
    bool KnowsPlayer = true;
};

}  // namespace

TEST(SettingsRun, KeepsChangesHoweverThePlayerLeaves) {
    const struct {
        const char* Name;
        void (*Leave)(GameRun& game);
    } WAYS[] = {
        {"the player opens another tab", [](GameRun&) { OpenDialog<PlayerSettingsInitData>("account"); }},
        {"the dialog is closed", [](GameRun&) { UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO); }},
        {"the player logs out", [](GameRun&) { doors::Session::Logout(); }},
    };
    for (const auto& way : WAYS) {
        SCOPED_TRACE(way.Name);
        GameRun game;
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        OpenDialog<PlayerSettingsInitData>("settings");
        ASSERT_TRUE(game.RunUntil([] { return InterfaceStage::Find("GamePage/Volume") != nullptr; }));
        game.RunFrames(5);
        const std::map<std::string, std::string> client = ChangeAll();
        EXPECT_GE(client.size(), 4u);

        OpenDialog<PlayerSettingsInitData>("notices");
        ASSERT_TRUE(game.RunUntil([] {
            const SceneObject* combat = InterfaceStage::Find("NoticePage/Combat");
            return combat && combat->Get<MultiStateButton>()->ButtonEnabled();
        }));
        const std::map<std::string, std::string> account = ChangeAll();
        auto& email = *InterfaceStage::Find("NoticePage/Email")->Get<InputField>();
        email.SetSelected(true);
        email.SetValue("maren@example.org");
        email.SetSelected(false);
        way.Leave(game);

        std::string wrong;
        const auto isKept = [&] {
            wrong.clear();
            game.Server->Change([&](server::ServerOptions&, server::World& world) {
                Json settings, kept;
                const server::Player& player = *world.Players().front();
                ASSERT_TRUE(ParseJson(player.ClientSettings, settings) && ParseJson(player.AccountSettings, kept));
                for (const auto& [key, value] : client)
                    if (ToText(ToValue(settings.value(key, Json()))) != value) wrong += key + " ";
                for (const auto& [key, value] : account)
                    if (ToText(ToValue(kept["settings"].value(key, Json()))) != value) wrong += key + " ";
                if (kept["email"] != "maren@example.org") wrong += "email";
            });
            return wrong.empty();
        };
        EXPECT_TRUE(game.RunUntil(isKept, 5)) << "the server has other values of " << wrong;
    }
}

// Changed gestures and languages must have an effect at once, and also in the next session.
TEST(SettingsRun, GesturesAndLanguagesApplyAtOnceAndAreKept) {
    GameRun game;
    PlayedSteps player(game);
    OpenDialog<PlayerSettingsInitData>("settings");
    player.Play(
        "reads Battle controls; tap Drag; reads Drag from a ship; tap Languages/Written;"
        "tap Deutsch");
    ToggleSwitch* french = nullptr;
    for (ToggleSwitch* one : Interface().GetAllInSubtree<ToggleSwitch>())
        if (one->Key() == "fr_FR") french = one;
    ASSERT_TRUE(french);
    french->OnButtonClick();
    player.Play("tap CloseButton; still Deutsch; still Some");
    EXPECT_EQ(InputMap::GetCurrentScheme().Id, Scheme::Mobile_Drag);
    EXPECT_TRUE(game.RunUntil([&] {
        std::string language;
        game.Server->Change([&](server::ServerOptions&, server::World& world) {
            language = world.Players().front()->Social.Chat.Language;
        });
        return language == "de";
    }));

    GameInputMap::Init(Pointing::FINGERS);
    doors::Session::ReloadGame("another session");
    EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
    EXPECT_TRUE(game.RunUntil([] { return InputMap::GetCurrentScheme().Id == Scheme::Mobile_Drag; }));
    EXPECT_EQ(Config::Inst().ChatLanguage(), "de_DE");
    EXPECT_FALSE(Config::Inst().ShouldTranslateLanguage("fr"));
    EXPECT_TRUE(Config::Inst().ShouldTranslateLanguage("en"));
}

// If the server doesn't answer a request from the player's own pages, the player must read that and be able to try
// again.
TEST(SettingsRun, UnansweredPagesAreReportedAndCanBeTriedAgain) {
    GameRun game([](server::ServerOptions& options, server::World& world) {
        GameRun::NoLatency(options, world);
        options.Unanswered = "get_settings";
    });
    PlayedSteps player(game);
    const struct {
        const char *Where, *Unanswered, *Order, *Again, *Done;
    } ROWS[] = {
        {"press 55 55; wait 1", "get_settings", "tap Notifications", "tap Try again", "reads Battles at my base"},
        {"wait 0", "get_validlinks", "tap Account", "tap Try again", "reads Steam"},
        {"wait 0", "get_validlinks", "tap InviteButton; wait 1; tap Link an account", "tap Try again", "reads Steam"},
        {"close; press 55 55; wait 1", "c", "tap Invite", "tap Try again", "reads Friends: 0 of 2"},
        {"close; mission MIS_NAV_TEC_13; close; press 55 55; wait 1; tap Missions; reads I waved back", "c",
            "tap Collect", "tap OK; wait 1; tap Collect; tap Take it", "lacks I waved back"},
        {"close; press 55 55; wait 1", "qwt", "tap News", "tap OK; tap News",
            "reads Commanders wanted; tap Play now; lacks What happened"},
        {"close; tell rnc; reads What should other; write Wanderer; reads Available", "cn", "tap Accept",
            "tap OK; wait 1; tap Accept", "lacks What should other"},
    };
    player.Play("wait 0");
    // prevents the question how the player likes the game
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        for (const auto& each : world.Players()) each->Base.Find("RateGameTracker")->Since = Clock::UnixMilliseconds();
    });
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Order);
        player.Play(row.Where);
        player.Play(std::string("unanswered ") + row.Unanswered);
        player.Play(row.Order);
        game.Speed = 20;  // faster, until the message about the missing answer appears
        player.Play("reads The server does not answer; unanswered nothing");
        game.Speed = 1;
        player.Play(row.Again);
        player.Play(row.Done);
    }
    // If the server refuses, the button must work again at once, and the reason must appear in front of the question.
    // After a new session, the same must be possible again.
    player.Play("reload");
    game.Speed = 20;
    player.Play("tell rnc; reads What should other");
    game.Speed = 1;
    player.Play(
        "write Rover; reads Available; unanswered cn; tap Accept;"
        "tell v,0,ad,name; reads Choose another name; tap OK; unanswered nothing; wait 1; tap Accept;"
        "lacks What should other");
}

// An empty queue may belong to a building that doesn't exist yet. The queue must lead to its construction, or say what
// that needs.
TEST(SettingsRun, EmptyQueueLeadsToTheMissingBuilding) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("bridge 2; close; press 55 55; reads Not built yet; reads Needs bridge level 3");
    const auto rows = InterfaceStage::Find("Activities/List")->GetAllInSubtree<ContextPathComponent>();
    const auto workshop = std::ranges::find_if(rows, [](const auto* row) { return row->Path().ends_with(".craft"); });
    ASSERT_NE(workshop, rows.end());
    (*workshop)->Object().FindChild("Do")->Get<MultiStateButton>()->OnClick();
    player.Play("reads Makes parts and kits; lacks Work in your base");
}

TEST(SettingsRun, ProfileNamesFrequentOpponents) {
    GameRun game;
    PlayedSteps(game).Play(
        "tap Avatar; reads No rivals yet; close; raid; reads Your base was raided; tap Repair; wait 1; tap Avatar;"
        "reads Often beats you\nCorvin Hale; lacks No rivals yet");
}

// A fleet wins a battle while the player's own page is open. The page must show that.
TEST(SettingsRun, ProfileIsUpdatedAfterABattle) {
    GameRun game;
    PlayedSteps(game).Play(
        "bridge 3; close; fight FLT_02; battle; leave; wait 1; tap Avatar; reads No rivals yet; reads #43;"
        "wait 60; reads Often beaten by you; reads Patrol; reads #42; lacks #43");
}

TEST(SettingsRun, NewsByEmailNeedsAnAddress) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("tap Avatar; wait 1; tap Notifications; wait 1");
    const auto* byEmail = InterfaceStage::Find("Mail/ByEmail")->Get<ToggleSwitch>();
    player.Play("tap ByEmail; wait 1");
    EXPECT_FALSE(byEmail->State());
    player.Play("enter Email a@b.de; wait 1; tap ByEmail; wait 1");
    EXPECT_TRUE(byEmail->State());
    auto& address = *InterfaceStage::Find("Mail/Email")->Get<InputField>();
    address.SetSelected(true);
    address.SetValue("");
    address.SetSelected(false);
    player.Play("wait 1; tap ByEmail; wait 1");
    EXPECT_FALSE(byEmail->State()) << "emails must not be switched on without an address";
}

// Support pages open in front of everything. So a late answer may only open one if the player is still waiting for it.
TEST(SettingsRun, LateSupportPageOpensOnlyIfStillWanted) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("close");
    const auto support = New<AskedSupport>();
    Phone::Support = support;
    support->KnowsPlayer = false;
    player.Play("support; wait 1; latency 5; tap Questions and answers; wait 1; key 27; wait 7");
    EXPECT_EQ(support->Shown, 0);
    player.Play("latency 0; support; wait 1; tap Questions and answers; wait 1");
    EXPECT_EQ(support->Shown, 1) << "questions and answers must open for every player";
    support->KnowsPlayer = true;
    player.Play("tap Questions and answers; wait 1; tap Questions and answers; wait 1");
    EXPECT_EQ(support->Shown, 3);
}

TEST(SettingsRun, MissingFileDialogIsExplained) {
    GameRun game;
    const std::string path = std::getenv("PATH");
    setenv("PATH", "/nowhere", 1);
    PlayedSteps(game).Play("tap Avatar; wait 1; tap Picture; reads To choose files");
    setenv("PATH", path.c_str(), 1);
}

TEST(SettingsRun, ShowsTheAddressOfAPageThatNoBrowserOpens) {
    GameRun game;
    const std::string path = std::getenv("PATH");
    setenv("PATH", "/nowhere", 1);
    PlayedSteps(game).Play(
        "tap Avatar; wait 1; tap Account; tap Papers/Privacy; wait 1; tap Read; reads /page/privacy; picture no-browser;"
        "close; support; wait 1; tap Questions and answers; reads https://localhost");
    setenv("PATH", path.c_str(), 1);
}

TEST(SettingsRun, CopiesAnInvitationIfThereIsNoMailProgram) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "close; device signin.social ok; tap Avatar; wait 1; tap Account; wait 1; tap Facebook/State; tap Link account; tap OK;"
        "wait 3; try Skip; live; wait 3; close; tap Avatar; wait 1; tap Invite; reads Copy");
    const std::string path = std::getenv("PATH");
    setenv("PATH", "/nowhere", 1);
    player.Play("tap Send; reads Copied");
    setenv("PATH", path.c_str(), 1);
}

TEST(SettingsRun, AsksForNoRatingWithoutAStore) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("wait 1; close");
    Config::Inst().STORE_URL.clear();
    player.Play("tell v,23,rgp,1,X; wait 30; lacks Do you enjoy the game; cut; tap Connect again; live; close");
    player.Play("tell i,1,rate_game_feedback,1; tell v,23,rgp,1,X; reads Do you enjoy the game; lacks Rate now");
}

TEST(SettingsRun, ProfileAndRankingShowTheSameMedals) {
    GameRun game;
    PlayedSteps(game).Play(
        "rankings 9 1234; fast-fleets; fight FLT_02; battle; win; wait 5; go -1; tap Avatar; reads 1,236\nMedals; tap Aurelle; reads Level 1\n1,236");
}

TEST(Profile, ShowsTheRightKindOfPlanetAfterAMove) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("close");
    game.Server->ForPlayers([](server::GatewaySession& session) {
        session.SendLines(fmt::format("mid,{},9,9,0,0,PlanetC;\n", doors::Maps::HomePlanet()));
    });
    player.Play("wait 1; tap Avatar; wait 1");
    for (const char* part : {"HomeWorld", "Planet/Picture", "PlayerSettingsDialog(Clone)/World"}) {
        const SceneObject* picture = InterfaceStage::Find(part);
        ASSERT_TRUE(picture) << part;
        const Ref<Texture>& shown = picture->Get<TextureWidget>()->GetTexture();
        EXPECT_NE(Assets::NameOf(*shown, TEXTURE_KIND).find("ice_1"), std::string::npos) << part;
    }
}

}  // namespace qd
