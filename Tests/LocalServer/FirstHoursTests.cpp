// Plays the first hours with the server's rules and real battles. Measures how long a player has to wait, and what the
// player earns and loses.
#include "LocalServer/World/MapPlan.h"
#include "Tests/LocalServer/Beginner.h"
#include "Tests/LocalServer/FightTest.h"

namespace qd {
namespace {

struct FirstHours : FightTests {
    FirstHours() {
        std::string problem;
        EXPECT_TRUE(mPlan.Load("LocalServer/World.json", problem)) << problem;
        for (const int map : {101, 100, 700, 800, 900})
            for (const server::FleetPack* pack : mPlan.PacksOn(map))
                if (!pack->Enemy.empty()) mPacks.push_back(pack);
    }

    void BeginAnew() {
        Begin();
        mBack.clear(), mBridges.clear(), mGone.clear(), mGains.clear(), mWaits.clear(), mClaims.clear(),
            mFights.clear(), mLosses.clear(), mStory.clear();
        mNow = 0;
    }

    // ---- Events without the player's decision ----

    void Pass(double seconds) {
        mNow += seconds;
        Wait(seconds);
        const int before = Has("Ore");
        Say("c 34 ba");
        mGains.push_back({mNow / 60, 0, Has("Ore") - before});
        if (mBase->Fights.empty()) return;
        const int wave = mBase->RaidWave;
        FightOut();
        if (mBase->RaidWave < wave || (wave == 0 && Has("RECEIPT_HALE"))) mLosses.push_back(mNow / 60);
        Tell(fmt::format("raid {}, {}", wave, mBase->RaidWave > wave ? "beaten" : "lost"));
    }

    void Tell(const std::string& what) {
        mStory += fmt::format("{:5.1f} min, ore {:5}, radium {:5}: {}\n", mNow / 60, Has("Ore"), Has("Rads"), what);
    }

    // ---- The player's decisions: each function returns whether something was done ----

    // Calls `acts`, which gives orders. Returns whether one of them has begun some work.
    bool Begins(auto acts) {
        bool hasBegun = false;
        acts([&](std::string_view line) {
            std::string said = Say(line);
            for (const std::string_view part : Split(said, '\n'))
                hasBegun |= part.starts_with("a,") && part.find(",prod,") == part.npos
                    && part.find(",update,") == part.npos;
            return said;
        });
        return hasBegun;
    }

    using FightTests::StateOf;

    std::string_view StateOf(const server::Mission& mission) {
        return server::TextIn(mBase->Find("Missions")->Values, mission.Id + ".state");
    }

    bool Claim() {
        for (const server::Mission& mission : mDefinitions.Missions()) {
            if (StateOf(mission) != "complete") continue;
            const int before = Has("Ore");
            Say("c 17 cl," + mission.Id + ",1");
            for (const char* type : {"BOX_MISS_01", "BOX_LEVEL_01"})
                if (const server::BaseObject* box = mBase->Find(type)) Say("cab " + ToText(box->Id));
            mGains.push_back({mNow / 60, 1, Has("Ore") - before});
            mClaims.push_back(mNow / 60);
            return Tell("done: " + mission.Id + " " + mission.Type), true;
        }
        return false;
    }

    std::vector<server::BaseObject*> Fleets() {
        std::vector<server::BaseObject*> fleets;
        for (server::BaseObject& object : mBase->Objects)
            if (object.Type == "Fleet") fleets.push_back(&object);
        return fleets;
    }

    bool Mend() {
        if (CountDamaged() > 0 && Begins([](auto say) { say("ra"); })) return true;
        for (const server::BaseObject* fleet : Fleets())
            if (mBack[fleet->Id] <= mNow && StateOf(fleet->Id) == "damaged"
                && Begins([&](auto say) { say(fmt::format("c {} f,{},0", IdOfKind("RepairYard"), fleet->Id)); }))
                return true;
        return false;
    }

    std::string IdOfKind(std::string_view tag) {
        for (const server::BaseObject& object : mBase->Objects)
            if (const server::ItemType* type = mDefinitions.Find(object.Type); type && type->Tag == tag)
                return ToText(object.Id);
        return "0";
    }

    // Builds a ship with the best parts that the player has researched and can pay.
    bool BuildShip(const std::string& hull) {
        return Begins([&](auto say) {
            const std::string design = say(fmt::format("c {} e,{}", IdOfKind("ShipFactory"), hull));
            if (!design.ends_with(",eh\n")) return;
            const std::string draft = design.substr(2, design.find(',', 2) - 2);
            for (const std::string& slot : mDefinitions.Find(hull)->Slots) {
                std::vector<std::pair<int, std::string>> parts;
                for (const auto& [name, type] : mDefinitions.Types())
                    if (!type.IsReusable() && !type.Cost.empty()
                        && std::ranges::find(type.FitsInto, slot.substr(0, 2)) != type.FitsInto.end())
                        if (const int worth = type.Dps * 20 + type.Armor + type.Shield; worth > 0)
                            parts.emplace_back(worth, name);
                std::ranges::sort(parts, std::greater());
                for (const auto& [worth, name] : parts) {
                    if (say(fmt::format("c {} e,{},{}", draft, slot, name)).find(",ad,") != std::string::npos) continue;
                    const server::BaseObject* object = mBase->Find(std::stoi(draft));
                    if (!object || server::NumberIn(object->Values, "cost.Ore.cost") <= Has("Ore")) break;
                    say(fmt::format("c {} e,{},EmptyHullComponent", draft, slot));
                }
            }
            say("c " + draft + " y,0");
        });
    }

    void PutShipsIntoFleets() {
        for (const server::BaseObject& ship : mBase->Objects) {
            const server::ItemType* type = mDefinitions.Find(ship.Type);
            if (!type || type->Tag != "Hull" || ship.Type == "EmptyHull" || ship.DraftOf
                || ship.Id == Start::HULL_DESIGN || server::FleetOf(*mBase, ship.Id)
                || server::IsBeingBuilt(*mBase, ship.Id))
                continue;
            for (const server::BaseObject* fleet : Fleets()) {
                const auto place = std::ranges::find(fleet->Fitted, Start::EMPTY_HULL);
                if (mBack[fleet->Id] > mNow || place == fleet->Fitted.end()) continue;
                Say(fmt::format(
                    "c {} e,{},{},{}", IdOfKind("RepairYard"), fleet->Id, place - fleet->Fitted.begin(), ship.Id));
                break;
            }
        }
    }

    // Only sends a fleet that will certainly win, as a careful player does.
    bool IsWinner(const server::BaseObject& fleet, const std::string& enemy) {
        const server::BaseChange base(*mBase, mDefinitions);
        int wins = 0;
        for (uint32_t seed = 1; seed <= 4; ++seed) {
            const server::Fight fight{.Fleet = fleet.Id, .Enemy = enemy, .Seed = seed};
            battle::Battle battle(mBattleDefinitions, seed);
            server::Prepare(base, fight, server::BattlefieldCentre(base, fight), battle, mPlayer->Id);
            while (!battle.HasEnded()) battle.Step();
            wins += battle.Winner() == 0 && battle.WholenessOf(0) > 0.3f;
        }
        return wins == 4;
    }

    bool Fight(const std::string& enemy) {
        if (mOnlyBuilds && server::BaseChange(*mBase, mDefinitions).BridgeLevel() > 1) return false;
        const auto pack = std::ranges::find(mPacks, enemy, &server::FleetPack::Enemy);
        if (pack == mPacks.end() || (*pack)->Bridge > server::BaseChange(*mBase, mDefinitions).BridgeLevel())
            return false;
        auto& gone = mGone[enemy];
        std::erase_if(gone, [&](double date) { return date <= mNow; });
        if (static_cast<int>(gone.size()) >= (*pack)->Most) return false;
        for (const server::BaseObject* fleet : Fleets()) {
            if (mBack[fleet->Id] > mNow || StateOf(fleet->Id) != "ready" || !IsWinner(*fleet, enemy)) continue;
            const int before = Has("Ore"), won = server::BaseChange(*mBase, mDefinitions).AmountOf(enemy);
            Say(fmt::format("c {} fight,{}", fleet->Id, enemy));
            FightOut();
            const bool hasWon = server::BaseChange(*mBase, mDefinitions).AmountOf(enemy) > won;
            mGains.push_back({mNow / 60, 1, Has("Ore") - before});
            mFights.push_back(mNow / 60);
            gone.push_back(mNow + (*pack)->Minutes * 60);
            mBack[fleet->Id] = mNow + 90;
            Tell(fmt::format("{} {}", hasWon ? "beat" : "lost against", mDefinitions.Find(enemy)->Name));
            Pass(45);  // the player watches the battle, which takes this many seconds
            return true;
        }
        return false;
    }

    bool HasRoom() {
        return std::ranges::any_of(Fleets(), [](const server::BaseObject* fleet) {
            return std::ranges::find(fleet->Fitted, Start::EMPTY_HULL) != fleet->Fitted.end();
        });
    }

    // Builds the best ship that the player can pay, if a fleet has room for it.
    bool BuildBestShip(int reserve) {
        static constexpr const char* HULLS[] = {
            "HUL_REB_DES_JAV_01", "HUL_REB_CRU_MET_01", "HUL_REB_LBR_MET_02", "HUL_REB_LBR_MET_01", "HullA"};
        for (const char* hull : HULLS)
            if (HasRoom() && Has("Ore") > reserve * mDefinitions.Find(hull)->Cost[0].second && BuildShip(hull))
                return Tell(fmt::format("a {} more", mDefinitions.Find(hull)->Name)), true;
        return false;
    }

    // If a mission's enemy is too strong, the player needs another ship first.
    bool IsTooStrong(const std::string& enemy) {
        return std::ranges::any_of(Fleets(), [&](const server::BaseObject* fleet) {
            return mBack[fleet->Id] <= mNow && StateOf(fleet->Id) == "ready" && !IsWinner(*fleet, enemy);
        });
    }

    bool FollowMissions() {
        for (const server::Mission& mission : mDefinitions.Missions()) {
            if (StateOf(mission) != "visible") continue;
            const server::ItemType* known = mDefinitions.Find(mission.Type);
            if (!known) continue;  // a general name such as "any battle", for which nothing special has to be done
            const server::ItemType& type = *known;
            bool isDone = false;
            if (type.Tag == "FleetTemplate")
                isDone = Fight(mission.Type) || (!mOnlyBuilds && IsTooStrong(mission.Type) && BuildBestShip(1));
            else if (type.Tag == "Hull") isDone = BuildShip(mission.Type);
            else isDone = Begins([&](auto say) { AttemptToHave(mission.Type, *mBase, mDefinitions, say); });
            if (!isDone) continue;
            Tell("for " + mission.Id);
            return true;
        }
        return false;
    }

    bool ActFreely() {
        if (mOnlyBuilds) return false;  // saves the ore for missions
        std::vector<std::pair<int, std::string>> enemies;
        for (const server::FleetPack* pack : mPacks) enemies.emplace_back(-pack->Bridge, pack->Enemy);
        std::ranges::sort(enemies);
        for (const auto& [bridge, enemy] : enemies)
            if (Fight(enemy)) return true;
        return BuildBestShip(3);
    }

    // `tap` is how many seconds the player needs for a decision.
    void Play(double hours, double tap) {
        for (double idle = 0; mNow < hours * 3600;) {
            PutShipsIntoFleets();
            if (Claim() || Mend() || FollowMissions() || ActFreely()) {
                if (idle > 60) Tell(fmt::format("had waited {:.0f} s", idle));
                mWaits.push_back({mNow / 60, std::exchange(idle, 0)});
                Pass(tap);
            } else Pass(5), idle += 5;
            if (const int level = server::BaseChange(*mBase, mDefinitions).BridgeLevel(); !mBridges.contains(level))
                mBridges[level] = mNow / 60, Tell(fmt::format("BRIDGE {}", level));
        }
    }

    server::MapPlan mPlan;
    std::vector<const server::FleetPack*> mPacks;
    // `mBack` has the time at which each fleet is back, `mBridges` the minute in which each level of the bridge was
    // reached
    std::map<int, double> mBack, mBridges;
    std::map<std::string, std::vector<double>> mGone;

    struct Gain {
        double Minute;
        int IsEarned, Ore;
    };

    struct Pause {
        double Minute, Seconds;
    };

    std::vector<Gain> mGains;   // ore from missions and battles counts as earned, ore from mines doesn't
    std::vector<Pause> mWaits;  // times in which there was nothing to do
    std::vector<double> mClaims, mFights, mLosses;  // the minutes in which these happened
    double mNow = 0;
    bool mOnlyBuilds = false;  // whether the player stops fighting after the second bridge
    std::string mStory;
};

}  // namespace

// Tests a player who acts every 8 seconds, and one who needs 45 seconds, as a real new player did. For each stage, it
// limits how long there is nothing to do and how much time lies between two successes, and it checks how much of the
// ore is earned by missions and battles.
TEST_F(FirstHours, PlayersAreNeverWithoutTasksForLong) {
    struct Stage {
        double From, To, MostSeconds, MostMinutes;
    };

    static constexpr Stage STAGES[] = {{0, 15, 60, 7}, {15, 60, 90, 12}, {60, 120, 180, 24}, {120, 240, 240, 40},
        {240, 420, 360, 75}, {420, 600, 720, 100}};

    const struct {
        const char* Name;
        double Hours, Tap, Least, Most;
    } PLAYERS[] = {{"fast", 4, 8, 0.4, 0.82}, {"new", 10, 45, 0.3, 0.75}};

    for (const auto& player : PLAYERS) {
        SCOPED_TRACE(player.Name);
        BeginAnew();
        Play(player.Hours, player.Tap);
        for (const Stage& stage : STAGES) {
            if (stage.From >= player.Hours * 60) break;
            double wait = 0, mined = 1, earned = 0, gap = 0, last = stage.From;
            const auto isIn = [&](double minute) { return minute >= stage.From && minute < stage.To; };
            for (const Pause& pause : mWaits)
                if (isIn(pause.Minute)) wait = std::max(wait, pause.Seconds);
            for (const Gain& gain : mGains)
                if (isIn(gain.Minute)) (gain.IsEarned ? earned : mined) += gain.Ore;
            // The first hours end with the sixth bridge. What follows may take longer.
            const double end = mBridges.contains(6) ? std::min(mBridges[6], stage.To) : stage.To;
            for (const double claim : mClaims)
                if (isIn(claim) && claim <= end) gap = std::max(gap, claim - std::exchange(last, claim));
            EXPECT_LE(wait, stage.MostSeconds) << stage.From << ": nothing to do\n" << mStory;
            EXPECT_LE(std::max(gap, end - last), stage.MostMinutes) << stage.From << ": no mission is done\n" << mStory;
            EXPECT_GE(earned / (earned + mined), player.Least) << stage.From << ": rewards aren't felt\n" << mStory;
            EXPECT_LE(earned / (earned + mined), player.Most) << stage.From << ": mines aren't worth it\n" << mStory;
        }
        if (std::getenv("STORY")) std::cout << player.Name << " player\n" << mStory;
        ASSERT_FALSE(mFights.empty() || mLosses.empty()) << mStory;
        EXPECT_LE(mFights[0], 5) << "the first battle comes late";
        EXPECT_GE(mLosses[0], 20) << "the first loss comes early";
        EXPECT_LE(mLosses[0], 120) << "the first loss comes late";
        EXPECT_LE(mBridges[3], 75) << mStory;
        EXPECT_LE(mBridges[4], 200) << mStory;
        if (player.Hours >= 10) {
            EXPECT_TRUE(mBridges.contains(6)) << mStory;
        }
    }
}

// A player who stops fighting after the second bridge has to wait for ore later, but never for long.
TEST_F(FirstHours, PlayersWhoOnlyBuildNeverWaitLong) {
    mOnlyBuilds = true;
    BeginAnew();
    Play(2, 45);
    for (const Pause& pause : mWaits)
        EXPECT_LE(pause.Seconds, pause.Minute < 60 ? 150 : 480) << pause.Minute << "\n" << mStory;
    EXPECT_LE(mBridges[3], 75) << mStory;
}

}  // namespace qd
