// Members of an alliance help each other. A member who has work going on can ask for help, and each helper shortens the
// work a little.
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {

static constexpr int64_t A_MINUTE = 60'000;

// The type that the work produces. If the work names none, the type of the building.
static std::string ProductTypeOf(const Definitions& known, const Base& base, const BaseObject& object) {
    std::string about(Split(object.Work.About, ';')[0]);
    int id = 0;
    if (const BaseObject* ship = FromText(about, id) ? base.Find(id) : nullptr) about = ship->Type;
    return known.Find(about) ? about : object.Type;
}

// Returns the name of the fleet that is being repaired. For other work, returns the type that it produces.
static std::string NameOfHelped(const Definitions& known, const Base& base, const BaseObject& object) {
    int id = 0;
    const BaseObject* fleet = object.Work.Tag == "repairfleet" && FromText(object.Work.About, id) ? base.Find(id)
                                                                                                  : nullptr;
    const std::string_view name = fleet ? TextIn(fleet->Values, "name") : "";
    return name.empty() ? ProductTypeOf(known, base, object) : NameWithUnderscores(name);
}

int64_t Alliances::AfterSeconds(const std::vector<float>& span, std::string_view question, int64_t now) const {
    return now + std::llround(SeededRandom(question).Range(span[0], span[1]) * 1000);
}

const char* Alliances::RequestHelp(Player& player, BaseObject& object, std::string_view work) {
    AllianceRecord* alliance = Own(player);
    HelpRequest& help = object.Work.Help;
    if (!alliance || !object.Work.IsWork() || object.Work.Tag != work || help.Id) return "over";
    const int64_t now = Clock::UnixMilliseconds();
    help.Id = mCommunity.Record().NextId++;
    help.Next = AfterSeconds(mRules.Help.FirstAfter, fmt::format("help {}", help.Id), now);
    const WorkNeedingHelp asked{help.Id, player.Id, object.Work.Tag, object.Type};
    TellMembers(*alliance, WorkLines(asked, ProductTypeOf(mCommunity.GetCore().GetDefinitions(), player.Base, object)));
    std::string lines;
    AppendHelp(lines, object);
    mCommunity.TellBase(player, lines);
    mCommunity.RunDueWorkSoon();
    return nullptr;
}

std::string Alliances::HelpLines(const Player& viewer) const {
    std::string lines;
    for (const WorkNeedingHelp& work : viewer.Social.Works) lines += WorkLines(work, SubjectOf(work));
    for (const auto& owner : mCommunity.GetCore().GetWorld().Players()) {
        if (owner->Social.Alliance != viewer.Social.Alliance) continue;
        for (const BaseObject& object : owner->Base.Objects) {
            const HelpRequest& help = object.Work.Help;
            const bool hasHelped = std::ranges::count(help.Helpers, viewer.Id) > 0;
            if (!help.Id || hasHelped || std::ssize(help.Helpers) >= mRules.Help.Helpers) continue;
            const WorkNeedingHelp asked{help.Id, owner->Id, object.Work.Tag, object.Type};
            lines += WorkLines(asked, ProductTypeOf(mCommunity.GetCore().GetDefinitions(), owner->Base, object));
        }
    }
    return lines;
}

// Clients show what a member is making. Computer players don't really make anything, so this returns an item that would
// fit.
std::string Alliances::SubjectOf(const WorkNeedingHelp& work) const {
    constexpr std::pair<std::string_view, std::string_view> KINDS[] = {
        {"research", "Tech"}, {"conship", "Hull"}, {"craft", "Recipe"}};
    const auto kind = std::ranges::find(KINDS, work.Work, &std::pair<std::string_view, std::string_view>::first);
    if (kind == std::end(KINDS)) return work.Module;
    for (const auto& [name, type] : mCommunity.GetCore().GetDefinitions().Types())
        if (type.Tag == kind->second && name != "EmptyHull") return name;
    return work.Module;
}

void Alliances::AskForHelp(
    Player& player, const ComputerPlayer& owner, std::string_view work, std::string_view module) {
    const int64_t until = Clock::UnixMilliseconds() + std::llround(mRules.Help.LastHours * Calendar::HOUR);
    WorkNeedingHelp asked{mCommunity.Record().NextId++, owner.Id, std::string(work), std::string(module), until};
    mCommunity.Tell(
        player, fmt::format("alli client msg {} {}", player.Social.Alliance, WorkLines(asked, SubjectOf(asked))));
    player.Social.Works.push_back(std::move(asked));
    mCommunity.SaveSoon(player);
}

// ---- Helping ----

// Shortens the work a little for one helper. Returns false if this person can't help, or not any more.
bool Alliances::AddHelper(Player& owner, BaseObject& object, int helper) {
    Activity& work = object.Work;
    std::vector<int>& helpers = work.Help.Helpers;
    const bool isFull = std::ssize(helpers) >= mRules.Help.Helpers;
    if (helper == owner.Id || isFull || std::ranges::count(helpers, helper)) return false;
    helpers.push_back(helper);
    const double seconds = std::clamp(work.Seconds * mRules.Help.Percent / 100, mRules.Help.Least, mRules.Help.Most);
    const int64_t now = Clock::UnixMilliseconds();
    work.End = std::max<int64_t>(work.End - std::llround(seconds * 1000), now);
    const double left = static_cast<double>(work.End - now) / 1000;
    std::string lines;
    AppendLine(lines, "aa", object.Id, work.Tag, static_cast<int>(std::ceil(left)));
    AppendHelp(lines, object);
    AppendLine(lines, 'v', -1, "ah", helper, work.Tag,
        NameOfHelped(mCommunity.GetCore().GetDefinitions(), owner.Base, object));
    if (std::ssize(helpers) == mRules.Help.Helpers) lines += "v,-1,ahf\n";
    mCommunity.TellBase(owner, lines);
    return true;
}

bool Alliances::Help(Player& helper, int owner, int id) {
    if (const auto work = std::ranges::find(helper.Social.Works, id, &WorkNeedingHelp::Id);
        work != helper.Social.Works.end() && work->Owner == owner)
        helper.Social.Works.erase(work);
    else {
        Player* player = mCommunity.GetCore().GetWorld().Find(owner);
        if (!player || player->Social.Alliance != helper.Social.Alliance) return false;
        const auto isAsked = [id](const BaseObject& one) { return one.Work.Help.Id == id; };
        const auto object = std::ranges::find_if(player->Base.Objects, isAsked);
        if (id == 0 || object == player->Base.Objects.end() || !AddHelper(*player, *object, helper.Id)) return false;
    }
    // The request disappears on all devices of the helper.
    mCommunity.Tell(helper, fmt::format("alli client msg {} d,{}\n", helper.Social.Alliance, id));
    ++helper.Social.HelpsGiven;
    mCommunity.OnPlayerAction(helper, {PlayerAction::Kind::HELP});
    mCommunity.SaveSoon(helper);
    return true;
}

void Alliances::HelpAll(Player& helper) {
    std::vector<std::pair<int, int>> all;
    for (const WorkNeedingHelp& work : helper.Social.Works) all.emplace_back(work.Owner, work.Id);
    for (const auto& owner : mCommunity.GetCore().GetWorld().Players())
        for (const BaseObject& object : owner->Base.Objects)
            if (object.Work.Help.Id) all.emplace_back(owner->Id, object.Work.Help.Id);
    for (const auto& [owner, id] : all) Help(helper, owner, id);
}

// ---- What changes with time ----

void Alliances::UpdateHelpRequests(int64_t now, int64_t& next) {
    std::map<int, int> open;  // the alliance of each open request, by the request's ID
    const bool isAwake = mCommunity.HasNeighbours();
    for (const auto& player : mCommunity.GetCore().GetWorld().Players()) {
        if (!player->Social.Alliance) continue;
        for (BaseObject& object : player->Base.Objects) {
            HelpRequest& help = object.Work.Help;
            if (!help.Id || std::ssize(help.Helpers) >= mRules.Help.Helpers) continue;
            open[help.Id] = player->Social.Alliance;
            next = std::min(next, std::max(object.Work.End, now + 1000));
            if (isAwake && help.Next <= now) SendHelper(*player, object, now);
            if (isAwake) next = std::min(next, help.Next);
        }
    }
    for (const auto& [id, alliance] : mOpenHelps)
        if (const AllianceRecord* known = open.contains(id) ? nullptr : Find(alliance))
            TellMembers(*known, fmt::format("d,{}\n", id));
    mOpenHelps = std::move(open);
    if (!isAwake) return;
    for (Player* player : mCommunity.OnlinePlayers())
        if (player->Social.Alliance) UpdateCaptainsWorks(*player, now), next = std::min(next, player->Social.NextWork);
}

void Alliances::SendHelper(Player& player, BaseObject& object, int64_t now) {
    HelpRequest& help = object.Work.Help;
    std::vector<int> ready;
    for (const ComputerPlayer* person : CaptainsHere(player.Social.Alliance, now))
        if (!std::ranges::count(help.Helpers, person->Id)) ready.push_back(person->Id);
    Random chance = SeededRandom(fmt::format("hand {} {}", help.Id, help.Helpers.size()));
    help.Next = AfterSeconds(mRules.Help.NextAfter, fmt::format("next {} {}", help.Id, help.Helpers.size()), now);
    if (ready.empty()) return mCommunity.SaveSoon(player);
    const bool isFirst = help.Helpers.empty();
    AddHelper(player, object, ready[static_cast<size_t>(chance.Range(0, static_cast<int>(ready.size())))]);
    if (isFirst) mCommunity.Get<Chat>().Captains().React(player, "help.gave", "alliance", {0.5f, 2});
}

std::vector<const ComputerPlayer*> Alliances::CaptainsHere(int alliance, int64_t now) const {
    std::vector<const ComputerPlayer*> here;
    for (const ComputerPlayer& person : mCommunity.GetComputerPlayers().All())
        if (AllianceOf(person.Id) == alliance
            && mCommunity.GetComputerPlayers().IsOnline(person, mCommunity.GetCalendar(), now))
            here.push_back(&person);
    return here;
}

void Alliances::ForgetWorks(int owner, int alliance) {
    for (const auto& player : mCommunity.GetCore().GetWorld().Players()) {
        if (player->Social.Alliance != alliance) continue;
        std::string lines;
        for (const WorkNeedingHelp& work : player->Social.Works)
            if (work.Owner == owner) AppendLine(lines, 'd', work.Id);
        if (lines.empty()) continue;
        mCommunity.Tell(*player, fmt::format("alli client msg {} {}", alliance, lines));
        std::erase_if(player->Social.Works, [owner](const WorkNeedingHelp& work) { return work.Owner == owner; });
        mCommunity.SaveSoon(*player);
    }
}

// When the player connects, up to four computer players ask for help. Later, another one does so from time to time.
void Alliances::UpdateCaptainsWorks(Player& player, int64_t now) {
    std::vector<WorkNeedingHelp>& works = player.Social.Works;
    for (const WorkNeedingHelp& work : works)
        if (work.Until <= now)
            mCommunity.Tell(player, fmt::format("alli client msg {} d,{}\n", player.Social.Alliance, work.Id));
    std::erase_if(works, [now](const WorkNeedingHelp& work) { return work.Until <= now; });
    if (now < player.Social.NextWork) return;
    Random chance = SeededRandom(fmt::format("works {} {}", player.Id, now));
    const std::vector<const ComputerPlayer*> here = CaptainsHere(player.Social.Alliance, now);
    const int wanted = player.Social.WorksVisit != player.Social.Visits ? chance.Range(1, mRules.Help.MostAtOnce + 1)
                                                                        : 1;
    for (int i = 0; i < wanted && !here.empty() && std::ssize(works) < mRules.Help.MostAtOnce; ++i) {
        std::vector<const ComputerPlayer*> others = here;  // computer players who have no open request are preferred
        std::erase_if(others,
            [&](const ComputerPlayer* one) { return std::ranges::count(works, one->Id, &WorkNeedingHelp::Owner); });
        const std::vector<const ComputerPlayer*>& from = others.empty() ? here : others;
        const ComputerPlayer& owner = *from[static_cast<size_t>(chance.Range(0, static_cast<int>(from.size())))];
        const auto& all = mRules.Help.Works;
        const auto& [work, module] = all[static_cast<size_t>(chance.Range(0, static_cast<int>(all.size())))];
        AskForHelp(player, owner, work, module);
    }
    player.Social.WorksVisit = player.Social.Visits;
    player.Social.NextWork = now + std::llround(mRules.Help.EveryMinutes * A_MINUTE);
    mCommunity.SaveSoon(player);
}

}  // namespace qd::server
