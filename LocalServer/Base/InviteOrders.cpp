// The rewards for players whose friends have joined with their invitation code.
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/Invites.h"
#include "Platform/Base/Clock.h"

namespace qd::server {
namespace {

constexpr struct {
    int Friends;
    std::string_view Type;
    int Count;
} PRIZES[] = {
    {1, "Ore", 2000},
    {2, "Coins", 50},
    {3, "BOX_CRAFT_01", 1},
    {5, "TimeTokenHour", 3},
    {10, "BOX_CRAFT_02", 2},
};

std::string KeyOf(size_t prize, std::string_view key) { return fmt::format("prizes.{}.{}", prize, key); }

bool IsClaimed(const BaseObject& invites, size_t prize) {
    return TextIn(invites.Values, KeyOf(prize, "state")) == "claimed";
}

void TellStates(BaseChange& base, BaseObject& invites) {
    for (size_t i = 0; i < std::size(PRIZES); ++i)
        if (!IsClaimed(invites, i))
            base.Set(
                invites, KeyOf(i, "state"), NumberIn(invites.Values, "points") >= PRIZES[i].Friends ? "ready" : "open");
}

const char* ListPrizes(BaseChange& base, BaseObject& invites, const Words&) {
    for (size_t i = 0; i < std::size(PRIZES); ++i) {
        base.Set(invites, KeyOf(i, "type"), ">!/objects." + std::string(PRIZES[i].Type));
        base.Set(invites, KeyOf(i, "quantity"), PRIZES[i].Count);
        base.Set(invites, KeyOf(i, "friends"), PRIZES[i].Friends);
    }
    // Sends the points again, since friends may have joined since the last request.
    base.Set(invites, "points", NumberIn(invites.Values, "points"));
    TellStates(base, invites);
    base.Tell('v', invites.Id, "fsp");
    return nullptr;
}

const char* ClaimPrize(BaseChange& base, BaseObject& invites, const Words& values) {
    size_t prize = 0;
    if (!FromText(values[0], prize) || prize >= std::size(PRIZES)) return "unknown";
    if (TextIn(invites.Values, KeyOf(prize, "state")) != "ready") return "over";
    base.Grant(PRIZES[prize].Type, PRIZES[prize].Count);
    base.Set(invites, KeyOf(prize, "state"), "claimed");
    return nullptr;
}

constexpr OrderHandler INVITE_ORDERS[] = {
    {"SocialInviteSystem", "lp", 0, &ListPrizes}, {"SocialInviteSystem", "cpz", 1, &ClaimPrize}};

}  // namespace

const HandlerTables INVITE_HANDLERS{INVITE_ORDERS, {}};

void ThankInviter(BaseChange& base) {
    BaseObject* invites = base.Base.Find("SocialInviteSystem");
    if (!invites) return;
    base.Set(*invites, "points", NumberIn(invites->Values, "points") + 1);
    TellStates(base, *invites);
}

void WelcomeInvited(BaseChange& base) {
    constexpr int COINS = 25;
    if (BaseObject* invites = base.Base.Find("SocialInviteSystem")) base.Set(*invites, "redeemed", 1);
    base.Grant("Coins", COINS);
    base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', -1, "sipa", "Coins", COINS, 0, 1, COINS);
}

}  // namespace qd::server
