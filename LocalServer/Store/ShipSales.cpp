#include "LocalServer/Store/ShipSales.h"
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/Ships.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {

static BaseObject* FindSale(BaseChange& base) {
    const auto sale = std::ranges::find(
        base.Base.Objects, "TimedSale", [&](const BaseObject& object) { return KindOf(base, object); });
    return sale == base.Base.Objects.end() ? nullptr : &*sale;
}

void ShipSales::Load() {
    if (!mSales.empty()) return;
    const Json rules = mCommunity.Read("Store").at("ships");
    rules.at("sales").get_to(mSales);
    rules.at("fromDay").get_to(mFromDay);
    rules.at("everyDays").get_to(mEveryDays);
    rules.at("hour").get_to(mHour);
    rules.at("hours").get_to(mHours);
    rules.at("off").get_to(mOff);
}

ShipSales::Time ShipSales::TimeAt(int64_t now) const {
    const Calendar& dates = mCommunity.GetCalendar();
    for (int day = mFromDay + std::max(dates.DayOf(now) - mFromDay, 0) / mEveryDays * mEveryDays;; day += mEveryDays) {
        const Time time{dates.Date(day, mHour), dates.Date(day, mHour + mHours)};
        if (time.End > now) return time;
    }
}

std::string ShipSales::BestFor(const BaseChange& base) const {
    std::string best;
    for (const std::string& sale : mSales)
        if (const ItemType* type = base.Known.Find(sale); type && MayBuild(base, type->Ship)) best = sale;
    return best;
}

Amounts ShipSales::PriceOf(const BaseChange& base, std::string_view sale) const {
    Amounts price = CostOf(base, base.Known.Find(sale)->Ship);
    for (auto& [resource, amount] : price) amount -= amount * mOff / 100;
    return price;
}

void ShipSales::Update(Player& player, int64_t now) {
    Load();
    const Time time = TimeAt(now);
    BaseChange base = mCommunity.Change(player);
    BaseObject* sale = FindSale(base);
    const bool isOpen = time.IsOn(now) && player.Social.Shop.ShipBought != time.Begin;
    if (sale && !isOpen) {
        base.Tell('v', sale->Id, "d");
        base.Remove(sale->Id);
    }
    if (const std::string best = sale || !isOpen ? "" : BestFor(base); !best.empty()) {
        sale = &base.Make(best);
        AppendObject(base.Lines, *sale);
        for (const auto& [resource, amount] : PriceOf(base, best)) base.Set(*sale, "cost." + resource, amount);
        for (const auto& [resource, amount] : CostOf(base, base.Known.Find(best)->Ship))
            base.Set(*sale, "baseCost.cost." + resource, amount);
        base.Set(*sale, "discount", mOff);
    }
    if (sale && isOpen) {
        AppendValueLine(base.Lines, ToText(sale->Id), "duration", static_cast<int>((time.End - time.Begin) / 1000));
        AppendValueLine(base.Lines, ToText(sale->Id), "remaining", static_cast<int>((time.End - now) / 1000));
    }
    mCommunity.TellBase(player, base);
}

void ShipSales::OnConnected(Player& player) {
    if (mCommunity.HasNeighbours()) Update(player, Clock::UnixMilliseconds());
}

int64_t ShipSales::RunDueWork(int64_t now) {
    if (!mCommunity.HasNeighbours()) return NEVER;
    Load();
    const Time time = TimeAt(now);
    for (Player* player : mCommunity.OnlinePlayers()) {
        BaseChange base = mCommunity.Change(*player);
        const bool isOpen = time.IsOn(now) && player->Social.Shop.ShipBought != time.Begin;
        if (isOpen != (FindSale(base) != nullptr) && (!isOpen || !BestFor(base).empty())) Update(*player, now);
    }
    return time.IsOn(now) ? time.End : time.Begin;
}

const char* ShipSales::HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) {
    if (KindOf(base, object) != "TimedSale" || words[0] != "y") return NOT_HANDLED;
    Load();
    const int id = object.Id;
    const std::string sale = object.Type;
    const std::vector<std::string>& ship = base.Known.Find(object.Type)->Ship;
    const ItemType& hull = *base.Known.Find(ship[0]);
    const Amounts price = PriceOf(base, object.Type);
    const Time time = TimeAt(Clock::UnixMilliseconds());
    if (hull.Max && base.AmountOf(ship[0]) >= hull.Max) return base.Tell('v', id, "pfm", ship[0]), nullptr;
    if (!time.IsOn(Clock::UnixMilliseconds()) || !base.CanPay(price)) return base.Tell('v', id, "pf"), nullptr;
    base.Pay(price);
    AddShip(base, ship);
    player.Social.Shop.ShipBought = time.Begin;
    base.Tell('v', id, "pss");
    base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', -1, "tspc", sale);
    base.Tell('v', id, "d");
    base.Remove(id);
    UpdateMissions(base);
    return nullptr;
}

}  // namespace qd::server
