#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Base/Invites.h"
#include "LocalServer/Social/Community.h"
#include "Tests/EndToEnd/Steps/Step.h"

namespace qd {
namespace {

// Begins an event ("hunt") that lasts a day, or ends it if `isOver` is true.
void SetHunt(GameRun& game, int points, bool isOver) {
    constexpr double A_DAY = 24 * 60;
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        game.Server->BeginEvent("hunt", A_DAY);
        for (const auto& player : world.Players()) {
            server::BaseObject* hunt = player->Base.Find(game.Server->GetDefinitions().GetHunt().Event);
            if (!hunt) continue;
            hunt->Values[0].second = points;
            if (isOver) player->Base.LastHunt.End = Clock::UnixMilliseconds();
        }
    });
    game.JoinAnew();
}

// The player returns after several days, on this day of the month, and finds a gift.
void BeginMonthDay(GameRun& game, int day) {
    game.Server->Change([&](server::ServerOptions& options, server::World& world) {
        options.HasNeighbours = true;
        game.Server->GetCommunity().SetDay(day, 12);
        for (const auto& player : world.Players()) player->Social.WelcomeGifts = {.Taken = 100};
    });
    game.JoinAnew();
}

void GiveGifts(GameRun& game, int taken) {
    game.Server->Change([&](server::ServerOptions& options, server::World& world) {
        options.HasNeighbours = true;
        for (const auto& player : world.Players()) player->Social.WelcomeGifts = {.Taken = taken, .HasParcel = true};
    });
    game.JoinAnew();
}

void InviteFriends(GameRun& game, int count) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::BaseChange base(world.Players().front()->Base, game.Server->GetDefinitions());
        for (int i = 0; i < count; ++i) server::ThankInviter(base);
    });
    game.JoinAnew();
}

// Begins a war that lasts an hour and ends in `secondsLeft` seconds. If that is more than an hour, the war hasn't begun
// yet.
void SetWar(GameRun& game, int secondsLeft, int points) {
    constexpr int LAMP_LIGHTERS = 11;
    const int64_t begin = Clock::UnixMilliseconds() + (secondsLeft - 3600) * 1000;
    game.Server->Change([&](server::ServerOptions& options, server::World& world) {
        options.HasNeighbours = true;
        game.Server->GetCommunity().GetCalendar().Force("war", begin, 60);
        for (const auto& player : world.Players()) {
            player->Social.Alliance = LAMP_LIGHTERS;
            const std::string war = fmt::format("war {}", begin);
            if (points > 0) player->Social.Sides[war] = LAMP_LIGHTERS, player->Social.Brought[war] = points;
        }
    });
    game.JoinAnew();
}

void LightLamps(GameRun& game, int count) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::BaseChange base(world.Players().front()->Base, game.Server->GetDefinitions());
        server::BaseObject* campaign = base.Base.Find("TLCEvent");
        ASSERT_TRUE(campaign) << "no campaign is running";
        for (int i = 0; i < count; ++i) base.Set(*campaign, fmt::format("runthroughs.{}.isLit", i), 1);
        constexpr int LAST = 2;
        for (const char* key : {"runthroughIndex", "currentRunthrough"})
            base.Set(*campaign, key, std::min(count, LAST));
        if (count > LAST) base.Set(*campaign, "isCompleted", 1);
        base.Set(*campaign, "nextRunAt", Value(int64_t(0)));
    });
    game.JoinAnew();
}

void BeginEvent(GameRun& game, std::string_view name, float minutes) {
    game.Server->Change([&](server::ServerOptions&, server::World&) { game.Server->BeginEvent(name, minutes); });
}

void OpenSector(GameRun& game, int sector, float minutes) {
    game.Server->Change([&](server::ServerOptions&, server::World&) { game.Server->GetMaps().Open(sector, minutes); });
    game.JoinAnew();
}

const PlayedStep EVENT_ROWS[] = {
    {"event NAME MINUTES",
        "begins hunt, table, war, feud, siege or campaign; play \"bridge 3; event-day 3\" first to see it", BeginEvent},
    {"gifts TAKEN", "begins a later visit of a player who has taken so many welcome gifts", GiveGifts},
    {"invited COUNT", "so many friends have joined with the player's code", InviteFriends},
    {"event-day DAY", "sets the day of the month, and begins the events of that day", BeginMonthDay},
    {"hunt POINTS", "begins a hunt in which the player has so many points; needs \"bridge 3\"",
        [](GameRun& game, int points) { SetHunt(game, points, false); }},
    {"hunt-ended POINTS", "the same, but the hunt has just ended",
        [](GameRun& game, int points) { SetHunt(game, points, true); }},
    {"lamps COUNT", "lights so many lamps of the current campaign, one for each finished run", LightLamps},
    {"war SECONDS POINTS", "an hour of war, of which so many seconds are left; 3610: it begins in ten seconds", SetWar},
    {"open SECTOR MINUTES", "opens a sector that isn't always there, such as 1200", OpenSector},
};

}  // namespace

const StepTable EVENT_STEPS = {"Events; all but the first step reload the base", EVENT_ROWS};

}  // namespace qd
