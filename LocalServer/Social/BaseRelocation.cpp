#include "LocalServer/Social/BaseRelocation.h"
#include "LocalServer/Maps/Maps.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {

// The constructor can't read the rules, since the calendar is loaded later.
const BaseRelocation::Rules& BaseRelocation::GetRules() {
    if (mRules.FreeEvery) return mRules;
    const Json relocation = mCommunity.Read("Calendar").at("relocation");
    mRules = {relocation.at("freeDays").get<int>() * Calendar::DAY,
        relocation.at("againHours").get<int>() * Calendar::HOUR, relocation.at("coins")};
    return mRules;
}

void BaseRelocation::OnConnected(Player& player) {
    BaseObject* info = player.Base.Find("PlayerInfo");
    if (!info || NumberIn(info->Values, "relocateCost") == GetRules().Coins) return;
    BaseChange base = mCommunity.Change(player);
    base.Set(*info, "relocateCost", GetRules().Coins);
    mCommunity.TellBase(player, base);
}

int BaseRelocation::SecondsUntil(const Player& player, int64_t every) const {
    const int64_t last = player.Social.MovedAt, left = last ? last + every - Clock::UnixMilliseconds() : 0;
    return static_cast<int>(std::max<int64_t>(left + 999, 0) / 1000);
}

void BaseRelocation::ListPlanets(Player& player, std::string_view planets) {
    constexpr size_t MAX_PLANETS = 100;
    std::string line = "v,0,fpl";
    const Words asked = Split(planets, ',');
    for (const std::string_view text : std::span(asked).first(std::min(asked.size(), MAX_PLANETS)))
        if (int planet = 0;
            FromText(text, planet) && (planet == player.HomePlanet || mCommunity.GetMaps().HasRoom(planet)))
            line += fmt::format(",{}", planet);
    mCommunity.TellBase(player, line + "\n");
}

const char* BaseRelocation::Relocate(Player& player, const Words& words) {
    Maps& maps = mCommunity.GetMaps();
    const int free = SecondsUntil(player, GetRules().FreeEvery);
    int planet = 0, beside = 0;
    if (mCommunity.IsBusy(player) || !player.Base.Voyages.empty()) return "reloc";
    if (free && SecondsUntil(player, GetRules().PaidEvery)) return "reloc";
    if (words.size() > 2) {
        const bool isRead = FromText(words[1], beside) && FromText(words[2], planet);
        const Profile other = isRead ? mCommunity.ProfileOf(beside, player, planet) : Profile();
        if (other.Id == 0 || other.Id == player.Id || other.Home != planet
            || (planet != player.HomePlanet && !maps.HasRoom(planet)))
            return "reloc";
    } else planet = maps.FreePlanet(player);

    BaseChange base = mCommunity.Change(player);
    const Amounts price{{"Coins", free ? GetRules().Coins : 0}};
    if (!base.CanPay(price)) return "nec";
    base.Pay(price);
    const int from = player.HomePlanet;
    maps.MoveHome(player, planet, beside);
    player.Social.MovedAt = Clock::UnixMilliseconds();
    AppendHomePlace(base.Lines, player);
    if (planet / 100 != from / 100) base.Lines += maps.EventLines(player);
    mCommunity.TellBase(player, base.Lines + "v,0,rlc,1\n");
    mCommunity.Get<Chat>().ChangePlanet(player, from);
    mCommunity.SaveSoon(player);
    return nullptr;
}

void BaseRelocation::HandleLine(Player& player, const Words& words, std::string_view) {
    if (words[0] == "fpl") return ListPlanets(player, words.size() > 1 ? words[1] : "");
    if (words[0] == "rl") {
        if (const char* reason = Relocate(player, words))
            mCommunity.TellBase(player, fmt::format("v,0,rlc,0,{}\n", reason));
        return;
    }
    const int free = SecondsUntil(player, GetRules().FreeEvery), paid = SecondsUntil(player, GetRules().PaidEvery);
    if (words[0] == "prl")
        return mCommunity.TellBase(player, fmt::format("v,0,rlm,{}\n", free == 0 || paid == 0 ? 1 : 0));
    mCommunity.TellBase(player,
        fmt::format(
            "v,0,sr,{},{},{},{},0,0\n", paid, free, int{mCommunity.IsBusy(player)}, int{player.Base.Voyages.empty()}));
}

}  // namespace qd::server
