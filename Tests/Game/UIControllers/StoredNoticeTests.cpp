#include "Game/Controllers/FeedManager.h"
#include "Game/Controllers/NoticeSlot.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Events/StoredNotice.h"
#include "Game/UIControllers/Events/StoredNotices.h"
#include "Platform/Base/Clock.h"
#include "Tests/Support/DialogStage.h"
#include <random>

namespace qd {
namespace {

int EveryFeature(int) { return 1; }

// The bar in these tests only records what it would show.
struct StoredNoticeTest : testing::Test, DialogStage {
    struct Bar : ZelObject, INoticeBar {
        void ShowNotices(const std::vector<Ref<HUDNotificationItem>>& shown) override { Shown = shown; }

        std::vector<Ref<HUDNotificationItem>> Shown;
    };

    StoredNoticeTest() {
        doors::RootView::FeatureState.SetFunction<&EveryFeature>();
        Begin();
        Fill(
            R"({"instances.base": {"7": {"outcome": "1", "winnerId": "5", "winner": "Me", "loser": "Dane_Orlo"}, "8": {"outcome": "9"}, "50": {"type": ">!/objects.HullA"},
            "Amber": {"type": ">!/objects.BOX_CRAFT_01"}, "VIP": {"table": {"3": {"rank": 3}}}},
            "themes.triggeredEncounter.tlcRewardTheme.T1": {"runthroughTitleText": "Run done", "targetTitleText": "Target down", "descriptionText": "Rewards wait"}})");
    }

    ~StoredNoticeTest() override { End(), doors::RootView::FeatureState.Clear(); }

    void Begin() {
        Queue = New<HUDNotificationManager>();
        Feed = New<FeedManager>();
        Notices = New<StoredNotices>();
        Queue->SetController(Rows.Get());
    }

    void End() const { Notices->Dispose(), Feed->Dispose(), Queue->Dispose(); }

    // Returns what the player reads: the text of the news, then the texts of the notice.
    std::string Hear(std::string_view line) {
        Feed->ClearFeed();
        while (!Rows->Shown.empty()) Rows->Shown.front()->End();
        const auto words = Split(line, ',');
        const auto bar = std::ranges::find(words, "|");
        const std::vector<std::string_view> persistent(words.begin(), bar);
        std::vector<std::string_view> event(bar, words.end());
        if (!event.empty()) event[0] = "v";
        doors::RootView::OnPersistentNotification.Raise(persistent, event, false);
        std::string told;
        for (const FeedEntry* entry : Feed->Filtered()) told += entry->FeedType + ": " + entry->Message;
        for (const auto& row : Rows->Shown) told += " | " + row->Notice().Message + "/" + row->Notice().MessageTarget;
        return WithoutColours(told);
    }

    static std::string WithoutColours(std::string text) {
        for (size_t at = text.find('<'); at != text.npos; at = text.find('<'))
            text.erase(at, text.find('>', at) - at + 1);
        return text;
    }

    const Ref<Bar> Rows = New<Bar>();
    Ref<HUDNotificationManager> Queue;
    Ref<FeedManager> Feed;
    Ref<StoredNotices> Notices;
};

struct Kind {
    std::string_view Line, Told;
};

constexpr Kind KINDS[] = {
    // clang-format off
    {"vp,5,1,|,34,mc,OreMineA", "BuildModule: Ore mine is built. | Building complete/Ore mine"},
    {"vp,5,1,|,34,ec,OreMineA", " | Fitting out complete/Ore mine"},
    {"vp,5,1,|,30,uc,MOD_REB_POP_01", "UpgradeModule: Your bridge has reached level 2. | Upgrade complete/Bridge, level 2"},
    {"vp,5,1,HullA,|,32,cc,50", "Ship: Lance is ready. | Ship complete/Lance"},
    {"vp,5,1,HullA,|,32,u,50", "Ship: Bought at the market: an upgrade of Lance."},
    {"vp,5,1,|,-1,tspc,BOX_CRAFT_01", "TimedSale: You have bought a pack: Tinker's crate."},
    {"vp,5,1,|,33,rc,RES_WEA_REB_HUL_GRA_01_02", "ResearchWeapon: Researched: Better slug guns | Research complete/Better slug guns"},
    {"vp,5,1,|,36,crf,TOK_SHI_REB_HUL_SPE_01_01", "Crafting: You have crafted Spare deflector. | Crafting complete/Spare deflector"},
    {"vp,5,1,|,-1,lu,7,6", "Player: You have reached level 7. | Level up/Level 7"},
    {"vp,5,1,|,-1,lur,7,TimeTokenHour,2", "Player: Reward for level 7: 2 x One hour of upgrading."},
    {"vp,5,1,|,-1,vri,3", "Base: You have reached rank 3 as a regular customer."},
    {"vp,5,1,|,60,fr", ""},
    {"vp,5,1,|,60,frc,Ore,240", "Ship:  has brought home 240 ore. |  is home/With 240 ore"},
    {"vp,5,1,|,-1,ats,played;1000;pvp;1;bld;1", ""},
    // clang-format on
    {"vp,5,1,|,90,bpp,BLU_TAC_REB_HUL_SPD_01,3",
        "Blueprint: You have found 3 pieces of the blueprint of Afterburner I. | Blueprint pieces found/Afterburner I"},
    // clang-format off
    {"vp,5,1,|,90,bpc,BLU_TAC_REB_HUL_SPD_01", "Blueprint: The blueprint of Afterburner I is complete. | Blueprint complete/Afterburner I"},
    {"vp,5,1,|,-1,btzc,BLU_TAC_REB_HUL_SPD_01,2", "Base: You have received 2 pieces of the blueprint of Afterburner I."},
    {"vp,5,1,|,-1,btzc,BLU_TAC_REB_HUL_SPD_01,99", "Base: You have received the whole blueprint of Afterburner I."},
    {"vp,5,1,BOX_CRAFT_01,|,-1,myf", "Base: Tinker's crate was given back to you."},
    {"vp,5,1,BOX_CRAFT_01,|,-1,myc", "Base: You have opened Tinker's crate."},
    {"vp,5,1,|,36,mbrc,91", ""},
    {"vp,5,1,RECIPE_TOK_CHIP,|,-1,dc", "Recipe: You have discovered the recipe for Control chip. | Recipe discovered/Control chip"},
    {"vp,5,1,RECIPE_TOK_HUL_REB_LBR_MET_02,|,-1,dc",
        "Recipe: You have discovered the recipe for Refit kit: Pike. | Recipe discovered/Refit kit: Pike"},
    // clang-format on
    {"vp,5,1,RECIPE_TOK_CHIP,RECIPE_TOK_CHIP;RECIPE_TOK_PLATE,|,-1,dmc",
        "Recipe: You have discovered new recipes for Control chip. | Recipes discovered/Control chip"},
    // clang-format off
    {"vp,5,1,|,-1,ttx,TimeTokenHour", " | Time token expired/One hour of upgrading"},
    {"vp,5,1,|,-1,ttnx,TimeTokenHour", " | Time token expires soon/One hour of upgrading"},
    {"vp,5,1,HullA,|,-1,nhz,50,2", "Ship: You have received 2 x Lance. | New ships/2 x Lance"},
    {"vp,5,1,HullA,|,-1,nphz,50,1", "Ship: You have received Lance, fitted out. | New ship, fitted out/Lance"},
    {"vp,5,1,TimeTokenHour,|,-1,ttc,92,3", "Ship: You have received 3 x One hour of upgrading. | New items/3 x One hour of upgrading"},
    {"vp,5,1,COR_SPARK,|,-1,ntz,93", "Ship: You have received Spark core. | New item/Spark core"},
    {"vp,5,1,CMD_REB_01,|,-1,fcc,94", "FleetCommander: You have received Mara Venn. | New item/Mara Venn"},
    {"vp,5,1,CMD_REB_01,|,-1,fcxpc,94,500", "FleetCommander: Mara Venn has gained 500 XP. | XP gained/Mara Venn: +500 XP"},
    {"vp,5,1,CMD_REB_01,|,94,fca", "FleetCommander: Mara Venn is your new commander. | New commander/Mara Venn"},
    {"vp,5,1,CMD_REB_01,4,|,94,fclu", "FleetCommander: Mara Venn has reached level 4. | Commander levelled up/Mara Venn, level 4"},
    {"vp,5,1,|,-1,pss,HullA,1", "BlackMarket: Bought at the market: Lance I."},
    {"vp,5,1,|,-1,aec,COR_SPARK,2,95,1,NO_SUCH_THEME", "EventPrizeWon: You have received 2 x Spark core. | Welcome back/2 x Spark core"},
    {"vp,5,1,|,-1,aec,COR_SPARK,1,95,1,ENG_TXT_BACK", "EventPrizeWon: The neighbours have kept Spark core for you. | Welcome back/Spark core"},
    {"vp,5,1,|,-1,apec,HullA,1,95,1", "EventPrizeWon: You have received Lance I, fitted out. | Welcome back/Lance I, fitted out"},
    {"vp,5,1,|,-1,plc,Coins,50,95,1", "PurchaseCoins: You have received 50 coins. | A gift for you/50 x Coins"},
    {"vp,5,1,|,-1,pplc,HullA,1,95,1", "EventPrizeWon: You have received Lance I, fitted out. | A gift for you/Lance I, fitted out"},
    {"vp,5,1,|,-1,eps,Ore,50000,95", "EventPrizeWon: Event prize: 50,000 x Ore. | Event prize/50,000 x Ore"},
    {"vp,5,1,|,-1,zcn,COR_SPARK,2,95,1", "EventPrizeWon: Prize: 2 x Spark core. | Prize received/2 x Spark core"},
    // clang-format on
    {"vp,5,1,|,-1,eps,BLU_TAC_REB_HUL_SPD_01,3,95",
        "EventPrizeWon: Event prize: 3 pieces of the blueprint of Afterburner I. | Event prize: blueprint/Afterburner I"},
    {"vp,5,1,|,-1,sipa,BLU_TAC_REB_HUL_SPD_01,3,95",
        "EventPrizeWon: Prize: 3 pieces of the blueprint of Afterburner I. | Blueprint pieces found/Afterburner I"},
    {"vp,5,1,|,-1,zcn,BLU_TAC_REB_HUL_SPD_01,1,95,1",
        "EventPrizeWon: Prize: a piece of the blueprint of Afterburner I. | Blueprint piece found/Afterburner I"},
    {"vp,5,1,|,-1,mp,BLU_TAC_REB_HUL_SPD_01,3,95",
        "ItemMarketPurchased: You have received 3 pieces of the blueprint of Afterburner I."},
    // clang-format off
    {"vp,5,1,|,-1,epphs,HullA,1,95", "EventPrizeWon: Event prize: Lance I, fitted out. | Event prize/Lance I, fitted out"},
    {"vp,5,1,|,-1,ep,0,0,0,50,1", "EventPrizeWon: Event prize: Lance I. | Event prize/Lance I"},
    {"vp,5,1,|,-1,sipa,Coins,25,0,1,25", "PurchaseCoins: Prize: 25 x Coins. | Prize received/25 x Coins"},
    {"vp,5,1,|,-1,tlcp,COR_SPARK,2,95", "TLCRewardWon: Campaign reward: 2 x Spark core."},
    {"vp,5,1,|,-1,tlcphp,HullA,1,95", "TLCRewardWon: Campaign reward: Lance I, fitted out."},
    {"vp,5,1,|,3,tlcrc,run,T1", " | Run done/Rewards wait"},
    {"vp,5,1,|,-1,mp,COR_SPARK,2,95", "ItemMarketPurchased: You have bought 2 x Spark core."},
    {"vp,5,1,|,-1,mpp,HullA,1,95", "ItemMarketPurchased: You have bought Lance I, fitted out."},
    {"vp,5,1,|,-1,pp,COR_SPARK,NO_SUCH_THEME,3", "ItemMarketPurchased: You have bought Spark core x3 | Bought/Spark core x3"},
    {"vp,5,1,|,-1,psr,HullA", "FirstWeekRetention: A new ship for you: Lance | A new ship for you/Lance"},
    {"vp,5,1,|,-1,pc,500", "PurchaseCoins: You have bought 500 coins. | Purchase complete/500 coins"},
    {"vp,5,1,TAG,Ann,|,-1,j", "Alliance: You have joined the alliance Ann. | Alliance joined/Ann"},
    {"vp,5,1,TAG,Ann,|,-1,cr", "Alliance: You have created the alliance Ann. | Alliance created/Ann"},
    {"vp,5,1,TAG,Ann,|,-1,lf", "Alliance: You have left the alliance Ann. | Alliance left/Ann"},
    {"vp,5,1,TAG,Ann,|,-1,ki", "Alliance: You were removed from the alliance Ann. | Removed from alliance/Ann"},
    {"vp,5,1,|,-1,acp,0", "Alliance: You are no longer a captain of your alliance. | Title of captain/Withdrawn"},
    {"vp,5,1,|,-1,frd,77,1,x,Ann_Lee,a,b,c", "FriendReceive: Ann Lee wants to be your friend. | Ann Lee/wants to be your friend"},
    {"vp,5,1,|,-1,frd,77,-2,x,Ann_Lee,a,b,-4", "Social: Ann Lee cannot have more friends. | Ann Lee/has no room for more friends"},
    {"vp,5,1,|,-1,frd,77,-2,x,Ann_Lee,a,b,-5", "Social: The friend request of Ann Lee has expired. | Ann Lee/Friend request expired"},
    {"vp,5,1,|,-1,frd,77,-2,x,Ann_Lee,a,b,-1", "Social: Ann Lee has declined your friend request. | Ann Lee/Friend request declined"},
    {"vp,5,1,|,-1,bxr,7", "BattleReport: Victory against Dane Orlo | Victory/against Dane Orlo"},
    {"vp,5,1,|,-1,awoa,1,100,5,6", " | Outpost under attack/Tap to see it"},
    {"vp,5,1,|,-1,awpt,2", " | PRIZES UNLOCKED/Tier 2"},
    {"vp,5,1,|,-1,rln,Kessar", "Base: Your base is now in the sector Kessar. | Base moved/Sector Kessar"},
    {"vp,5,1,|,-1,rlf,Kessar", "Base,Official: Your base had to be moved to the sector Kessar. | Base moved/Sector Kessar"},
    // clang-format on
};

TEST_F(StoredNoticeTest, BrokenNoticesAreNotShown) {
    std::set<std::string_view> codes;
    for (const auto& [line, expected] : KINDS) {
        SCOPED_TRACE(line);
        const std::string told = Hear(line);
        EXPECT_EQ(told, expected);
        auto words = Split(line, ',');
        const auto bar = std::ranges::find(words, "|") - words.begin();
        codes.insert(words[static_cast<size_t>(bar) + 2]);
        const auto isWhole = [&](const std::string& some) {
            return some.empty() || (some.find(" | ") == some.npos) == (told.find(" | ") == told.npos);
        };
        const auto hear = [&](const std::vector<std::string_view>& changed) {
            std::string text;
            for (const std::string_view word : changed) (text += text.empty() ? "" : ",") += word;
            return Hear(text);
        };
        for (size_t length = 1; length < words.size(); ++length)
            EXPECT_TRUE(isWhole(hear({words.begin(), words.begin() + static_cast<std::ptrdiff_t>(length)}))) << length;
        for (std::string_view& word : words) {
            const std::string_view before = std::exchange(word, "1e9x");
            const bool isValue = before != "vp" && before != "|";
            EXPECT_TRUE(!isValue || isWhole(hear(words))) << before;
            word = before;
        }
    }
    for (const std::string_view code : NoticeKinds::Codes()) EXPECT_TRUE(codes.contains(code)) << code;
    EXPECT_EQ(codes.size(), 61u);
}

TEST_F(StoredNoticeTest, BracketsInNamesAreNotReadAsMarkup) {
    constexpr std::string_view NAME = "Ann", STRANGE = "[name][/s.ok][s0]";
    for (const std::string_view line :
        {"vp,5,1,TAG,Ann,|,1,j", "vp,5,1,|,1,rln,Ann", "vp,5,1,|,1,frd,77,1,x,Ann,a,b,c"}) {
        std::string expected = Hear(line), strange(line);
        ASSERT_NE(expected.find(NAME), expected.npos) << line;
        strange.replace(strange.find(NAME), NAME.size(), STRANGE);
        for (size_t at = 0; (at = expected.find(NAME, at)) != expected.npos; at += STRANGE.size())
            expected.replace(at, NAME.size(), STRANGE);
        EXPECT_EQ(Hear(strange), expected);
    }
}

// Does random things with a notice. Its slot must always know whether the notice is there, and there must never be two.
TEST_F(StoredNoticeTest, ASlotHoldsAtMostOneNotice) {
    std::mt19937 random(1);
    NoticeSlot slot;
    std::string model;  // the text of the present notice
    for (int step = 0; step < 400; ++step) {
        const std::string text = ToText(random() % 3);
        switch (random() % 8) {
            case 0:
            case 1:
            case 2:
                EXPECT_EQ(slot.Show({.NoteType = "Kind", .Message = text, .AutoDismiss = false}), text != model);
                model = text;
                break;
            case 3:
                Queue->DisableNoticationType("Kind");
                EXPECT_FALSE(slot.Show({.NoteType = "Kind", .Message = "refused"}));
                Queue->ReEnableNotificationType("Kind");
                break;
            case 4:
                if (slot.Item()) slot.Item()->End(), model.clear();
                break;  // another notice has taken its place
            case 5: HUDNotificationManager::EndNotices("Kind"), model.clear(); break;
            case 6: slot.Close(), model.clear(); break;
            default: End(), Begin(), model.clear();  // another session begins
        }
        EXPECT_EQ(slot.Item() ? slot.Item()->Notice().Message : "", model);
        EXPECT_EQ(Rows->Shown.size(), model.empty() ? 0u : 1u);
    }
}

// Computer players have small ids and no picture of their own. They mustn't get the picture of new players.
TEST_F(StoredNoticeTest, OnlyPlayersHavePictures) {
    Fill(R"({"instances.base": {"70": {"outcome": "0", "winnerId": "1", "winner": "Patrol"},
        "71": {"outcome": "0", "winnerId": "2004", "winner": "Corvin_Hale"}}})");
    for (const auto& [battle, face] : {std::pair("70", ""), {"71", "2004"}}) {
        Hear(fmt::format("vp,5,1,|,-1,bxr,{}", battle));
        ASSERT_FALSE(Rows->Shown.empty()) << battle;
        EXPECT_EQ(Rows->Shown.front()->Notice().Person, face) << battle;
    }
}

TEST_F(StoredNoticeTest, TheFeedSortsAndFiltersOldNotices) {
    const auto texts = [&] {
        std::string all;
        for (const FeedEntry* entry : Feed->Filtered()) all += entry->Message;
        return all;
    };
    for (const auto& [type, message, time] : {std::tuple{"A", "a", 100}, {"B", "b", 300}, {"A", "a", 110},
             {"A", "c", 111}, {"B", "a", 105}, {"B", "d", 300}})
        Feed->AddFeedData({.FeedType = type, .Message = message, .TimeStamp = time, .Source = message});
    EXPECT_EQ(texts(), "dbcaa") << "the newest notice must come first, and notices that repeat each other count once";
    Feed->AddFilter("A");
    EXPECT_EQ(texts(), "ca");
    Feed->SetSourceFilter("d");
    EXPECT_EQ(texts(), "d");
    Feed->ClearFilters();
    EXPECT_EQ(texts(), "dbcaa");
}

}  // namespace
}  // namespace qd
