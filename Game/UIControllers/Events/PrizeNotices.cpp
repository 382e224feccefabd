// Notices about things that the player has won, bought or been given.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Events/EventNotices.h"
#include "Game/UIControllers/Events/NoticeClicks.h"
#include "Game/UIControllers/Events/StoredNotice.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

using Text = std::string_view;

// The texts of notices about prizes. `Code` says how the player has got the prize. It is the third word of the server's
// message. For ships that already have parts, this word is `FittedCode` instead.
static constexpr struct PrizeTexts {
    Text Code, FittedCode, Upper, UpperOfPlan, Several;
    Text FeedCoins, FeedPlan, FeedPiece, FeedPieces, FeedSeveral, FeedOne, FeedFitted;
    Text FeedType = "EventPrizeWon";
    bool MayNameType = false;  // whether the server's message can contain the type of the prize, as `Word(6)`
    // whether `UpperOfPlan` says that a blueprint is complete; single pieces then need another text
    bool SaysComplete = false;
} PRIZES[] = {
    {"eps", "epphs", "[/s.notification_EventPrizeWon_upper]", "[/s.notification_EventBlueprintComplete_upper]",
        "[/s.notification_EventPrizeWon_lower_multi]", "[/s.feed_EventPrizeWon_quantity]",
        "[/s.feed_EventPrizeBlueprintComplete]", "[/s.feed_EventPrizeBlueprintPiece]",
        "[/s.feed_EventPrizeBlueprintPieces]", "[/s.feed_EventPrizeWon_quantity]", "[/s.feed_EventPrizeWon]",
        "[/s.feed_EventPrizeWon]", "EventPrizeWon", true},
    {"plc", "pplc", "[/s.notification_DLCAwarded_upper]", "[/s.notification_DLCAwarded_upper]",
        "[/s.notification_EventPrizeWon_lower_multi]", "[/s.feed_DLCAwarded_coins]",
        "[/s.feed_DLCAwarded_BlueprintFull]", "[/s.feed_DLCAwarded_SingleBlueprintPiece]",
        "[/s.feed_DLCAwarded_BlueprintPieces]", "[/s.feed_DLCAwarded_multi]", "[/s.feed_DLCAwarded]",
        "[/s.feed_DLCAwardedPreffited]"},
    {"sipa", "zcn", "[/s.notification_PriceClaimed_upper]", "[/s.notification_BlueprintPriceClaimed_upper]",
        "[/s.notification_EventPrizeWon_lower_multi]", "[/s.feed_PrizeWon_quantity]",
        "[/s.feed_PrizeBlueprintComplete]", "[/s.feed_PrizeBlueprintPiece]", "[/s.feed_PrizeBlueprintPieces]",
        "[/s.feed_PrizeWon_quantity]", "[/s.feed_PrizeWon]", "[/s.feed_PrizeWon]", "EventPrizeWon", false, true},
    {"tlcp", "tlcphp", "[/s.notification_PriceClaimed_upper]", "[/s.notification_PriceClaimed_upper]", "",
        "[/s.feed_TLCRewardWon_quantity]", "[/s.feed_TLCRewardBlueprintComplete]", "[/s.feed_TLCRewardBlueprintPiece]",
        "[/s.feed_TLCRewardBlueprintPieces]", "[/s.feed_TLCRewardWon_quantity]", "[/s.feed_TLCRewardWon]",
        "[/s.feed_TLCRewardWon]", "TLCRewardWon", true},
    {"mp", "mpp", "[/s.notification_ItemMarketPurchased_upper]", "[/s.notification_BlueprintComplete_upper]",
        "[/s.notification_ItemMarketPurchased_lower_multi]", "[/s.feed_itemMarketPurchaseCoins]",
        "[/s.feed_BlueprintComplete]", "[/s.feed_DLCAwarded_SingleBlueprintPiece]",
        "[/s.feed_DLCAwarded_BlueprintPieces]", "[/s.feed_itemMarketPurchaseCompleteMulti]",
        "[/s.feed_itemMarketPurchaseComplete]", "[/s.feed_itemMarketPurchaseCompletePrefitted]", "ItemMarketPurchased",
        true, true},
};

// Finds the box that was the prize. Returns null if the player has opened it already.
static Ref<MysteryBoxController> BoxOfPrize(Text id) {
    const Ref<MysteryBoxController> box = FindInBase<MysteryBoxController>(id);
    return box && !box->IsDisposed() ? box : nullptr;
}

static void DescribePrize(NoticeContent& content, const PrizeTexts& texts, bool isFitted, int count, Text instance) {
    const std::string tag = content.Value("tag");
    const bool isPlan = tag == "Blueprint", isBox = tag == "MysteryBox";
    const Context* type = isPlan ? Context::Root().Exists(content.ContextString) : nullptr;
    // True if the player has got only some pieces of a blueprint. Pieces from the market count as a whole blueprint if
    // they complete it.
    const bool isPart = type && count < type->GetValueOrElse("pieces", 0)
        && (texts.Code != "mp" || !BlueprintHelper::IsComplete(*type));
    if (const std::string plan = content.Type; isPlan && content.SetAbout(content.ContextString + ".finalItemType"))
        // `SetAbout` has set the type to what the player can build, but the texts need the blueprint's type
        content.Type = plan;
    content.SetCount(count, isFitted ? "[/s.prefitted_nameandlevel]" : "[nameAndLevel]");
    if (isPart) content.SummaryCount = count;
    content.FeedType = tag == "Coins" ? "PurchaseCoins" : texts.FeedType;
    if (tag == "Coins") content.Feed = texts.FeedCoins;
    else if (isPart) content.Feed = count > 1 ? texts.FeedPieces : texts.FeedPiece;
    else if (isPlan) content.Feed = texts.FeedPlan;
    else if (count > 1) content.Feed = texts.FeedSeveral;
    else content.Feed = isFitted ? texts.FeedFitted : texts.FeedOne;
    content.Notice.Message = isPlan ? texts.UpperOfPlan : texts.Upper;
    if (isPart && texts.Code == "mp") content.Notice.Message = texts.Upper;
    else if (isPart && texts.SaysComplete)
        content.Notice.Message = count > 1 ? "[/s.notification_BlueprintPieceQuantity_upper]"
                                           : "[/s.notification_BlueprintPiece_upper]";
    content.Notice.MessageTarget = !isPlan && count > 1 ? texts.Several : "[s0]";
    content.Notice.OnClick = Call::Make<&clicks::ShowItem>(nullptr, instance, content.Type);
    if (isBox) {
        content.Duplicates = FeedManager::Duplicates::KEEP;
        content.Box = BoxOfPrize(instance);
        if (content.Box) content.Box->Node().SetPlainText("comesAs", Context::Root().Process(texts.Upper));
    } else if (content.Stored.ShowsNotice() && texts.Code != "tlcp"
        && (texts.Code != "mp" || content.Stored.ShowsSplash || !content.Stored.IsInFeed))
        // Shows the prize in a toast. Prizes of campaigns and most purchases need none, since a dialog already shows
        // them.
        content.RewardCount = count;
}

static bool PreparePrize(NoticeContent& content) {
    const StoredNotice& stored = content.Stored;
    Text code = stored.Code();
    if (code == "aec") code = "plc";
    else if (code == "apec") code = "pplc";
    const Text instance = stored.Word(5);
    const auto* texts = std::ranges::find_if(
        PRIZES, [&](const PrizeTexts& row) { return row.Code == code || row.FittedCode == code; });
    const int count = stored.Number(4);
    if (!(texts->MayNameType && content.SetAboutType(stored.WordOr(6, ""))) && !PrepareType(content)) return false;
    DescribePrize(content, *texts, code == texts->FittedCode && code != "zcn", count, instance);
    content.Notice.ScriptId += instance;
    if (!texts->MayNameType && code != "sipa") content.Notice.ScriptId += "_" + std::string(stored.WordOr(6, ""));
    return true;
}

// A gift for players who return after a long time. The gift's theme may have texts that replace the usual ones.
static bool PrepareReturnGift(NoticeContent& content) {
    static constexpr std::pair<Text, Text> WORDS[] = {{"[/s.notification_DLCAwarded_upper]", "awardNotifUpper"},
        {"[/s.notification_EventPrizeWon_lower_multi]", "awardNotifLowerMulti"}, {"[s0]", "awardNotifLowerSingle"},
        {"[/s.feed_DLCAwarded_coins]", "awardFeedCoins"},
        {"[/s.feed_DLCAwarded_BlueprintFull]", "awardFeedBlueprintFull"},
        {"[/s.feed_DLCAwarded_SingleBlueprintPiece]", "awardFeedBlueprintPiece"},
        {"[/s.feed_DLCAwarded_BlueprintPieces]", "awardFeedBlueprintPieces"},
        {"[/s.feed_DLCAwarded_multi]", "awardFeedMulti"}, {"[/s.feed_DLCAwarded]", "awardFeedSingle"},
        {"[/s.feed_DLCAwardedPreffited]", "awardFeedSingle"}};

    if (!PreparePrize(content)) return false;
    const std::string themes = "dialog.engagementTextTheme.", named(content.Stored.WordOr(7, ""));
    const Context* theme = named.empty() ? nullptr : Context::Root().Exists(themes + named);
    if (!theme) theme = Context::Root().Exists(themes + "ENG_TXT_THM_DEFAULT");
    if (!theme) return true;
    const bool isPlan = Context::Root().GetValueOrElse("objects." + content.Type + ".tag", "") == "Blueprint";
    for (std::string* text : {&content.Notice.Message, &content.Notice.MessageTarget, &content.Feed})
        if (const auto* usual = std::ranges::find(WORDS, *text, &std::pair<Text, Text>::first);
            usual != std::end(WORDS))
            *text = theme->GetNonEmptyStringOrElse(
                isPlan && *text == "[s0]" ? "awardNotifLowerBlueprint" : usual->second, *text);
    return true;
}

// A prize of an event. In the server's message, `Word(6)` is the id of the prize, and `Word(7)` says how many the
// player has got. If `Word(8)` is "1", the player has got a whole blueprint, and not only a piece of it.
static bool PrepareEventPrize(NoticeContent& content) {
    const Text instance = content.Stored.Word(6);
    if (!content.SetAboutType(
            Context::Root().GetValueOrElse("instances.base." + std::string(instance) + ".type.type", "")))
        return false;
    int count = 1;
    // If `Word(7)` isn't a number, the player has got several. The exact number doesn't matter.
    if (content.Stored.Length() > 7 && !FromText(content.Stored.Word(7), count)) count = 2;
    if (content.Value("tag") == "Blueprint" && content.Stored.WordOr(8, "") == "1")
        count = Context::Root().GetValueOrElse(content.ContextString + ".pieces", 1);
    DescribePrize(content, PRIZES[0], false, count, instance);
    content.Notice.ScriptId += instance;
    return true;
}

// What the player has got for entering a friend's code. If `Word(6)` of the server's message is "1", a tap on the
// notice opens a dialog with the gift. `Word(7)` is the number of items that the dialog shows.
static bool PrepareGift(NoticeContent& content) {
    if (!PreparePrize(content)) return false;
    if (content.Stored.Length() != 8 || content.Stored.Word(6) != "1") return true;
    content.Notice.NoteType = "Social";
    content.Notice.OnClick = Call::Make<&clicks::ShowGift>(nullptr, content.Type, content.Stored.Number(7));
    content.RewardCount = 0;  // the dialog about the gift shows the same
    return true;
}

// For things that the player has just got by pressing a button. They need no notice, except boxes, which the player
// must open.
static bool PreparePurchase(NoticeContent& content) {
    if (!PreparePrize(content)) return false;
    if (!content.Box) content.Notice.NoteType.clear();
    return true;
}

// For prizes of events. If the player has just claimed a prize, only boxes get a notice.
static bool PrepareWon(NoticeContent& content) {
    return EventNotices::HasJustTaken() ? PreparePurchase(content) : PreparePrize(content);
}

static bool PreparePack(NoticeContent& content) {
    const std::string themes = "dialog.marketItemPurchTheme.", type(content.Stored.About());
    if (!content.SetAboutType(type)) return false;
    const Context* theme = Context::Root().Exists(themes + std::string(content.Stored.Word(4)));
    if (!theme) theme = Context::Root().Exists(themes + "PRCH_ITM_NOTIF_DEFAULT");
    if (!theme) return false;
    int count = 1;
    if (!FromText(content.Stored.WordOr(5, "1"), count)) count = 1;
    content.Words.SetItem("i0", count);
    const auto say = [&](Text key) {
        const std::string text = content.Expand(theme->GetValueOrElse(key, ""));
        content.Words.SetPlainText("s0", text);
        return count > 1 ? content.Expand("[/s.item_market_multiple_pack_feed_string]") : text;
    };
    content.Notice.Message = theme->GetValueOrElse("notifFirstLine", "");
    content.Words.SetPlainText("lower", say("notifSecondLine"));
    content.Words.SetPlainText("feed", say("feedItemStr"));
    content.Notice.ScriptId += fmt::format("{}_{}_{}", type, content.Stored.Word(4), content.Stored.Time);
    return true;
}

static bool PrepareCampaign(NoticeContent& content) {
    const Text kind = content.Stored.About();
    if (!content.SetAbout("themes.triggeredEncounter.tlcRewardTheme." + std::string(content.Stored.Word(4))))
        return false;
    const char* ofTarget = kind == "target" ? "[targetTitleText]" : "";
    content.Notice.Message = kind == "run" ? "[runthroughTitleText]" : ofTarget;
    content.Notice.ScriptId += std::string(content.Stored.Subject()) + "_" + std::string(kind);
    content.Notice.OnClick = Call::Make<&clicks::ShowFeed>(nullptr, "", "");
    return true;
}

static bool PreparePrizeShip(NoticeContent& content) { return PrepareType(content) && !content.Value("name").empty(); }

// The player has got coins. If they belong to an offer, the notice is about the offer.
static bool PrepareCoins(NoticeContent& content) {
    content.Words.SetItem("coins", content.Stored.Number(3));
    if (!content.Stored.IsCoinOffer()) return true;
    content.Notice.NoteType = "Offer Claimed";
    content.Notice.ScriptId = "offerClaimed";
    content.Notice.Message = "[/s.pack_claimed:U]";
    content.Notice.OnClick = Call::Make<&clicks::ShowFeed>(nullptr, content.Stored.Source, "");
    content.IsUrgent = content.Stored.IsNew;
    return true;
}

using enum NoticeKind::Option;
static constexpr NoticeKind PRIZE_NOTICES[] = {
    // clang-format off
    {"aec", &PrepareReturnGift, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EngagementClaimed_"}, nullptr, 2, STAYS},
    {"apec", &PrepareReturnGift, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EngagementClaimed_"}, nullptr, 2, STAYS},
    {"plc", &PreparePrize, {"EventPrizeWon", "[s0]"}, {"Blueprint", "DLCPurchased_"}, nullptr, 2, STAYS},
    {"pplc", &PreparePrize, {"EventPrizeWon", "[s0]"}, {"Blueprint", "DLCPurchased_"}, nullptr, 2, STAYS},
    {"zcn", &PreparePrize, {"EventPrizeWon", "[s0]"}, {"Blueprint", "FWRReward_"}, nullptr, 2, STAYS},
    {"eps", &PrepareWon, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EPReward_"}, nullptr, 2, STAYS},
    {"epphs", &PrepareWon, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EPReward_"}, nullptr, 2, STAYS},
    {"ep", &PrepareEventPrize, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EPReward_"}, nullptr, 2, STAYS},
    {"sipa", &PrepareGift, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EPReward_"}, nullptr, 2, STAYS},
    {"tlcp", &PreparePrize, {"TLCRewardWon", "[s0]"}},
    {"tlcphp", &PreparePrize, {"TLCRewardWon", "[s0]"}},
    {"tlcrc", &PrepareCampaign, {}, {"TLCCollapsedReward", "TLCReward_", "", "[descriptionText]"}, nullptr, 2, STAYS},
    {"mp", &PreparePurchase, {"ItemMarketPurchased", "[s0]"}, {"Blueprint", "IMPurchased_"}, nullptr, 2, ALWAYS_SHOWS},
    {"mpp", &PreparePurchase, {"ItemMarketPurchased", "[s0]"}, {"Blueprint", "IMPurchased_"}, nullptr, 2, ALWAYS_SHOWS},
    {"pp", &PreparePack, {"ItemMarketPurchased", "[feed]"}, {"Blueprint", "ItemMarketPackPurchased_", "", "[lower]"}, nullptr, 2, STAYS},
    {"psr", &PreparePrizeShip, {"FirstWeekRetention", "[/s.dialog_firstweekrewards_shipawarded_visual_title_value]: [name]"},
        // clang-format on
        {"Reward", "FWRReward_", "[/s.dialog_firstweekrewards_shipawarded_visual_title_value]", "[name]"},
        &Calls<&clicks::ShowShips>, 2, STAYS | WITH_ID, "Base"},
    {"pc", &PrepareCoins, {"PurchaseCoins", "[/s.engine_purchased_coins_feed]"},
        {"PurchaseCoins", "purchasedCoins", "[/s.engine_purchased_coins_event_line1]",
            "[/s.engine_purchased_coins_event_line2]"},
        nullptr, 15, DUPLICATES, "Base,Planet,Sector", "uicollect"},
};
static const NoticeKinds PRIZE_LIST(PRIZE_NOTICES);

}  // namespace qd
