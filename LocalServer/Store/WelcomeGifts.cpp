#include "LocalServer/Store/WelcomeGifts.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr std::string_view OBJECT = "FirstWeekRetention", PARCEL = "parcel";

enum State { MISSED, COLLECTED, READY, NEXT, LATER };

Amounts ReadGifts(const Json& list) {
    Amounts gifts;
    for (const Json& one : list) gifts.emplace_back(one.at(0).get<std::string>(), one.at(1).get<int>());
    return gifts;
}

}  // namespace

void WelcomeGifts::Load() {
    if (!mGifts.empty()) return;
    const Json calendar = mCommunity.Read("Calendar");
    const Json &week = calendar.at("week"), &back = calendar.at("welcomeBack");
    mGifts = ReadGifts(week.at("gifts"));
    mEvery = week.at("everyHours").get<int>() * Calendar::HOUR;
    mParcel = ReadGifts(back.at("gifts"));
    mAway = back.at("awayHours").get<int>() * Calendar::HOUR;
    mAgain = back.at("againDays").get<int>() * Calendar::DAY;
}

void WelcomeGifts::OnConnected(Player& player) {
    if (!mCommunity.HasNeighbours()) return;
    Load();
    GiftProgress& progress = player.Social.WelcomeGifts;
    const int64_t now = Clock::UnixMilliseconds(), last = player.Social.LastSeen;
    // Nobody waits longer than `mEvery`, even if `NextAt` comes from a clock that was wrong.
    progress.NextAt = std::min(progress.NextAt, now + mEvery);
    BaseChange base = mCommunity.Change(player);
    const bool hasMore = progress.Taken < static_cast<int>(mGifts.size());
    if (last && hasMore) {
        BaseObject* gifts = player.Base.Find(OBJECT);
        if (!gifts) {
            gifts = &base.Make(OBJECT);
            AppendObject(base.Lines, *gifts);
        }
        Tell(player, base, *gifts);
        if (now >= progress.NextAt) base.Tell('v', gifts->Id, "fwr", 0, 0);
    }
    if (last && now - last >= mAway && now - progress.ParcelAt >= mAgain)
        progress.ParcelAt = now, progress.HasParcel = true;
    if (progress.HasParcel) SendParcel(player, base);
    mCommunity.TellBase(player, base);
}

bool WelcomeGifts::IsAnyWaiting(const Player& player) const {
    const GiftProgress& progress = player.Social.WelcomeGifts;
    return progress.HasParcel || (player.Base.Find(OBJECT) && Clock::UnixMilliseconds() >= progress.NextAt);
}

void WelcomeGifts::Tell(Player& player, BaseChange& base, BaseObject& gifts) {
    const GiftProgress& progress = player.Social.WelcomeGifts;
    const int64_t wait = progress.NextAt - Clock::UnixMilliseconds();
    const std::string id = ToText(gifts.Id);
    const auto say = [&](const std::string& key, const Value& value) { AppendValueLine(base.Lines, id, key, value); };
    for (size_t i = 0; i < mGifts.size(); ++i) {
        const int day = static_cast<int>(i);
        const std::string place = fmt::format("reward.{}.", day);
        int state = LATER;
        if (day < progress.Taken) state = COLLECTED;
        else if (day == progress.Taken) state = wait > 0 ? NEXT : READY;
        say(place + "state", state);
        say(place + "delay", static_cast<int>(mEvery / 1000));
        say(place + "items.0.type", Value(">!/objects." + mGifts[i].first));
        say(place + "items.0.quantity", mGifts[i].second);
        say(place + "reward", Value(">!/objects." + mGifts[i].first));
    }
    say("days", static_cast<int>(mGifts.size()));
    say("focus", progress.Taken);
    if (wait > 0) base.Tell('v', gifts.Id, "fwrt", static_cast<int>(wait / 1000) + 1);
}

const char* WelcomeGifts::Take(Player& player, BaseChange& base, BaseObject& gifts) {
    GiftProgress& progress = player.Social.WelcomeGifts;
    const int64_t now = Clock::UnixMilliseconds();
    if (now < progress.NextAt || progress.Taken >= static_cast<int>(mGifts.size())) return "over";
    const auto& [type, count] = mGifts[static_cast<size_t>(progress.Taken)];
    base.Grant(type, count);
    ++progress.Taken;
    progress.NextAt = now + mEvery;
    Tell(player, base, gifts);
    base.Tell('v', gifts.Id, "fwrc");
    if (progress.Taken == static_cast<int>(mGifts.size())) {
        base.Tell('v', gifts.Id, "fwrd");
        base.Remove(gifts.Id);
    }
    mCommunity.RunDueWorkSoon();
    return nullptr;
}

const char* WelcomeGifts::HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) {
    if (object.Type == OBJECT && words[0] == "r") {
        Load();
        int day = -1;
        const bool isNext = words.size() > 1 && FromText(words[1], day) && day == player.Social.WelcomeGifts.Taken;
        return isNext ? Take(player, base, object) : "over";
    }
    // The client asks what is in the parcel. `OnConnected` has already sent that.
    if (object.Type == "PurchaseManager" && words[0] == "rer") return nullptr;
    if (object.Type == "PurchaseManager" && words[0] == "cer" && words.size() > 1)
        return TakeParcel(player, base, object, words[1]);
    return NOT_HANDLED;
}

int64_t WelcomeGifts::RunDueWork(int64_t now) {
    int64_t next = NEVER;
    for (Player* player : mCommunity.OnlinePlayers()) {
        const GiftProgress& progress = player->Social.WelcomeGifts;
        const bool isTold = progress.NextAt <= mAnnouncedUntil;
        if (isTold || progress.Taken >= static_cast<int>(mGifts.size())) continue;
        BaseObject* gifts = player->Base.Find(OBJECT);
        if (!gifts) continue;
        if (progress.NextAt > now) {
            next = std::min(next, progress.NextAt);
            continue;
        }
        BaseChange base = mCommunity.Change(*player);
        Tell(*player, base, *gifts);
        mCommunity.TellBase(*player, base);
    }
    mAnnouncedUntil = now;
    return next;
}

// ---- The parcel for players who were away ----

void WelcomeGifts::SendParcel(Player& player, BaseChange& base) {
    const BaseObject* manager = player.Base.Find("PurchaseManager");
    if (!manager) return;
    const std::string id = ToText(manager->Id), place = fmt::format("eng.{}.", PARCEL);
    for (size_t i = 0; i < mParcel.size(); ++i) {
        const std::string item = fmt::format("{}itms.{}.", place, i);
        AppendValueLine(base.Lines, id, item + "type", Value(">!/objects." + mParcel[i].first));
        AppendValueLine(base.Lines, id, item + "quantity", mParcel[i].second);
    }
    AppendValueLine(base.Lines, id, place + "contentLen", static_cast<int>(mParcel.size()));
    base.Tell('v', id, "edt", PARCEL, "ENG_IMG_BACK", "ENG_TXT_BACK");
    base.Tell('v', id, "edf", PARCEL, 7 * 24 * 3600);
}

const char* WelcomeGifts::TakeParcel(Player& player, BaseChange& base, const BaseObject& manager, std::string_view id) {
    if (id != PARCEL || !std::exchange(player.Social.WelcomeGifts.HasParcel, false)) return "over";
    Load();
    for (const auto& [type, count] : mParcel) base.Grant(type, count);
    return base.Tell('v', manager.Id, "de", PARCEL), nullptr;
}

}  // namespace qd::server
