#include "LocalServer/Social/Chat/Facts.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/World/Story.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

std::string HourText(const Calendar& dates, int64_t date) {
    const int minutes = static_cast<int>(dates.HourOf(date) * 60 + 0.01);
    return fmt::format("{}:{:02}", minutes / 60, minutes % 60);
}

std::string DayText(const Calendar& dates, int64_t date, int64_t now) {
    const int days = dates.DayOf(date) - dates.DayOf(now);
    const std::string hour = HourText(dates, date);
    if (days == 0) return "today at " + hour;
    if (days == 1) return "tomorrow at " + hour;
    return fmt::format("in {} days, at {}", days, hour);
}

void AddEvents(Facts& facts, Community& community, const Player& player, int64_t now, const Facts& events) {
    const Calendar& dates = community.GetCalendar();
    std::string on, coming;
    int64_t next = 0;
    const MapPlan& plan = community.GetCore().GetPlan();
    const int sector = community.GetCore().GetDefinitions().GetHunt().Sector;
    const SectorPhase hunt = plan.PhaseOf(sector, plan.OpensAt(sector, now));
    for (const auto& [event, name] : events) {
        const bool isHunt = event == "hunt";
        const EventTime time = isHunt ? EventTime{hunt.Begin, hunt.End} : community.TimeOf(event, player, now);
        if (time.IsOn(now)) {
            facts[event + ".ends"] = DayText(dates, time.End, now);
            on += (on.empty() ? "" : ", ") + name;
            continue;
        }
        const int64_t begin = isHunt ? hunt.Begin : dates.Next(event, now).Begin;
        if (begin <= now) continue;
        facts[event + ".begins"] = DayText(dates, begin, now);
        if (next == 0 || begin < next) next = begin, coming = name + " " + facts[event + ".begins"];
    }
    if (!on.empty()) facts["events"] = on;
    if (next) facts[on.empty() ? "coming" : "next"] = coming;
}

void AddPoints(Facts& facts, Community& community, const Player& player, int64_t now) {
    const AllianceScores& scores = community.GetAllianceScores();
    const EventTime war = community.GetCalendar().Latest("war", now);
    const int side = scores.AllianceFoughtFor(player, "war");
    if (war.Begin && side && side != scores.Enemy()) {
        const auto [ours, theirs] = scores.WarPoints(side, now);
        const std::string apart = ToText(std::abs(ours - theirs));
        if (war.IsOn(now)) {
            facts["war.ours"] = ToText(ours), facts["war.theirs"] = ToText(theirs);
            facts["war.left"] = ToText(scores.FightsLeft(player));
            if (ours != theirs) facts[ours > theirs ? "war.lead" : "war.gap"] = apart;
        } else facts[ours > theirs ? "war.won" : "war.lost"] = apart;
    }
    if (player.Social.Alliance && community.IsOn("table", player, now)) {
        facts["table.plates"] = ToText(scores.TablePoints(player.Social.Alliance, now));
        facts["table.mine"] = ToText(scores.PointsOf(player, "table"));
    }
}

void AddVote(Facts& facts, Community& community, const AllianceRecord& alliance, int64_t now) {
    const auto count = [&](int vote) {
        return ToText(std::ranges::count(alliance.Votes, vote, &std::pair<const int, int>::second));
    };
    const EventTime vote = community.GetComputerPlayers().VoteTime(community.GetCalendar(), now);
    // Computer players speak only of the vote on their own leader.
    if (vote.End <= now || alliance.LastVote != vote.Begin) return;
    facts["vote.until"] = DayText(community.GetCalendar(), vote.End, now);
    facts["vote.stay"] = count(0), facts["vote.go"] = count(1);
}

// Adds the player's place in the ranking by medals, and the computer player on the place above, or below if the player
// is first.
void AddPlace(Facts& facts, Community& community, const Player& player, int64_t now) {
    const ComputerPlayers& people = community.GetComputerPlayers();
    const ComputerPlayer *ahead = nullptr, *first = nullptr;
    const auto medals = [&](const ComputerPlayer& person) {
        return people.MedalsOf(person, community.GetCalendar(), now);
    };
    for (const ComputerPlayer& person : people.All()) {
        if (!first || medals(person) > medals(*first)) first = &person;
        if (medals(person) >= player.Social.Medals && (!ahead || medals(person) < medals(*ahead))) ahead = &person;
    }
    facts["place"] = ToText(community.PlaceOf(player));
    facts["places"] = ToText(people.All().size() + community.GetCore().GetWorld().Players().size());
    facts["medals"] = ToText(player.Social.Medals);
    if (ahead) {
        facts["ahead"] = ahead->Name, facts["gap"] = ToText(medals(*ahead) - player.Social.Medals + 1);
        facts["first"] = first->Name, facts["first.medals"] = ToText(medals(*first));
    } else if (first) facts["behind"] = first->Name;
}

}  // namespace

Facts FactsFor(Community& community, Player& player, int64_t now, const Facts& events) {
    Facts facts{{"time", HourText(community.GetCalendar(), now)}};
    AddEvents(facts, community, player, now, events);
    AddPoints(facts, community, player, now);
    AddPlace(facts, community, player, now);
    if (player.Social.StoryDates.contains(story::LAMP_LIT)) facts["lamp"] = "yours";
    if (const AllianceRecord* own = community.Get<Alliances>().Find(player.Social.Alliance)) {
        for (const auto& [member, rank] : own->Ranks)
            if (rank == 0) facts["leader"] = community.ProfileOf(member, player).Name;
        if (own->LastVote) AddVote(facts, community, *own, now);
    }
    for (const BaseObject& object : player.Base.Objects)
        if (object.Type.starts_with("RepairYard") && object.Work.IsWork() && object.Work.End > now)
            facts["yard.done"] = fmt::format("in {} minutes", (object.Work.End - now) / 60'000 + 1);
    return facts;
}

}  // namespace qd::server
