#include "LocalServer/Store/LoyaltyRanks.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {

constexpr std::string_view RANKS = "VIP", NO_RANK = ">/static.defaultVIPRank";

void LoyaltyRanks::Load() {
    if (!mRanks.empty()) return;
    const Json ranks = mCommunity.Read("LoyaltyRanks");
    for (const Json& json : ranks.at("ranks")) {
        Rank rank{.Key = json.at("key"), .Name = json.at("name"), .CoinPurchases = json.at("visits")};
        for (const Json& one : json.at("faster")) rank.Faster.emplace_back(one.at(0), one.at(1));
        mRanks.push_back(std::move(rank));
    }
}

// Sends all ranks, since clients also show the ranks of other players.
void LoyaltyRanks::OnConnected(Player& player) {
    BaseObject* ranks = player.Base.Find(RANKS);
    if (!ranks) return;
    Load();
    BaseChange base = mCommunity.Change(player);
    std::string keys;
    for (size_t i = 0; i < mRanks.size(); ++i) {
        const Rank& rank = mRanks[i];
        const std::string place = fmt::format("table.{}.", rank.Key);
        base.Set(*ranks, place + "name", Value(rank.Name));
        base.Set(*ranks, place + "rank", static_cast<int>(i) + 1);
        base.Set(*ranks, place + "points", rank.CoinPurchases);
        base.Set(*ranks, place + "modGroups.modCount", static_cast<int>(rank.Faster.size()));
        for (size_t each = 0; each < rank.Faster.size(); ++each) {
            const std::string record = fmt::format("{}modGroups.mods.{}.", place, each);
            base.Set(*ranks, record + "cat", Value(rank.Faster[each].first));
            base.Set(*ranks, record + "subCat", Value("NONE"));
            base.Set(*ranks, record + "currency", Value("time"));
            base.Set(*ranks, record + "multiplier", rank.Faster[each].second);
        }
        (keys += keys.empty() ? "" : ";") += rank.Key;
    }
    base.Set(*ranks, "active", Value(keys));
    WriteRank(player, base, *ranks);
    mCommunity.TellBase(player, base);
}

void LoyaltyRanks::WriteRank(Player& player, BaseChange& base, BaseObject& ranks) const {
    const int purchases = player.Social.Shop.CoinPurchases;
    const auto next = std::ranges::find_if(mRanks, [&](const Rank& rank) { return rank.CoinPurchases > purchases; });
    const std::string current = next == mRanks.begin() ? "" : std::prev(next)->Key;
    const auto link = [](const std::string& key) {
        return Value(key.empty() ? std::string(NO_RANK) : ">/instances.base.VIP.table." + key);
    };
    base.Set(ranks, "level", Value(current));
    base.Set(ranks, "points", purchases);
    base.Set(ranks, "current", link(current));
    base.Set(ranks, "next", link(next == mRanks.end() ? "" : next->Key));
    if (BaseObject* info = player.Base.Find("PlayerInfo")) base.Set(*info, "vipRank", Value(current));
}

void LoyaltyRanks::CountCoinPurchase(Player& player, BaseChange& base) {
    BaseObject* ranks = player.Base.Find(RANKS);
    if (!ranks) return;
    Load();
    const std::string before(TextIn(ranks->Values, "level"));
    ++player.Social.Shop.CoinPurchases;
    WriteRank(player, base, *ranks);
    const std::string now(TextIn(ranks->Values, "level"));
    if (now == before) return;
    base.Tell('v', ranks->Id, "nr");
    base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', ranks->Id, "vri", now);
}

const char* LoyaltyRanks::HandleOrder(Player&, BaseChange& base, BaseObject& object, const Words& words) {
    if (object.Type != RANKS || (words[0] != "gl" && words[0] != "gsl")) return NOT_HANDLED;
    return base.Tell('v', object.Id, "egl"), nullptr;
}

}  // namespace qd::server
