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

// The texts for prizes. `Code` is the third word of the message "v,ID,CODE,TYPE,COUNT,INSTANCE,...". `FittedCode` is
// used for ships that already have parts.
static constexpr struct PrizeTexts {
    Text Code, FittedCode, Upper, UpperOfPlan, Several;
    Text FeedCoins, FeedPlan, FeedPiece, FeedPieces, FeedSeveral, FeedOne, FeedFitted;
    Text FeedType = "EventPrizeWon";
    bool MayNameType = false;   // whether the word after INSTANCE can be the prize's type
    bool SaysComplete = false;  // whether `UpperOfPlan` already says that the blueprint is complete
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

// Finds the box. Null if the player has opened it already.
static Ref<MysteryBoxController> BoxOfPrize(Text id) {
    const Ref<MysteryBoxController> box = FindInBase<MysteryBoxController>(id);
    return box && !box->IsDisposed() ? box : nullptr;
}

static void TellOfPrize(Telling& told, const PrizeTexts& texts, bool isFitted, int count, Text instance) {
    const std::string tag = told.Value("tag");
    const bool isPlan = tag == "Blueprint", isBox = tag == "MysteryBox";
    const Context* type = isPlan ? Context::Root().Exists(told.ContextString) : nullptr;
    // the market may sell a whole blueprint as one item
    const bool isPart = type && count < type->GetValueOrElse("pieces", 0)
        && (texts.Code != "mp" || !BlueprintHelper::IsComplete(*type));
    if (const std::string plan = told.Type; isPlan && told.SetAbout(told.ContextString + ".finalItemType"))
        told.Type = plan;  // `SetAbout` has changed the type to what is built, but the texts are about the blueprint
    told.SetCount(count, isFitted ? "[/s.prefitted_nameandlevel]" : "[nameAndLevel]");
    if (isPart) told.Pieces = count;
    told.FeedType = tag == "Coins" ? "PurchaseCoins" : texts.FeedType;
    if (tag == "Coins") told.Feed = texts.FeedCoins;
    else if (isPart) told.Feed = count > 1 ? texts.FeedPieces : texts.FeedPiece;
    else if (isPlan) told.Feed = texts.FeedPlan;
    else if (count > 1) told.Feed = texts.FeedSeveral;
    else told.Feed = isFitted ? texts.FeedFitted : texts.FeedOne;
    told.Notice.Message = isPlan ? texts.UpperOfPlan : texts.Upper;
    if (isPart && texts.Code == "mp") told.Notice.Message = texts.Upper;
    else if (isPart && texts.SaysComplete)
        told.Notice.Message = count > 1 ? "[/s.notification_BlueprintPieceQuantity_upper]"
                                        : "[/s.notification_BlueprintPiece_upper]";
    told.Notice.MessageTarget = !isPlan && count > 1 ? texts.Several : "[s0]";
    told.Notice.OnClick = Call::Make<&clicks::ShowItem>(nullptr, instance, told.Type);
    if (isBox) {
        told.Duplicates = FeedManager::Duplicates::KEEP;
        told.Box = BoxOfPrize(instance);
        if (told.Box) told.Box->Node().SetPlainText("comesAs", Context::Root().Process(texts.Upper));
    } else if (told.Said.ShowsNotice() && texts.Code != "tlcp"
        && (texts.Code != "mp" || told.Said.ShowsSplash || !told.Said.IsInFeed))
        // campaigns show their prizes in the result dialog, and the market shows most purchases itself
        told.SplashCount = count;
}

static bool AboutPrize(Telling& told) {
    const StoredNotice& said = told.Said;
    Text code = said.Code();
    if (code == "aec") code = "plc";
    else if (code == "apec") code = "pplc";
    const Text instance = said.Word(5);
    const auto* texts = std::ranges::find_if(
        PRIZES, [&](const PrizeTexts& row) { return row.Code == code || row.FittedCode == code; });
    const int count = said.Number(4);
    if (!(texts->MayNameType && told.SetAboutType(said.WordOr(6, ""))) && !AboutType(told)) return false;
    TellOfPrize(told, *texts, code == texts->FittedCode && code != "zcn", count, instance);
    told.Notice.ScriptId += instance;
    if (!texts->MayNameType && code != "sipa") told.Notice.ScriptId += "_" + std::string(said.WordOr(6, ""));
    return true;
}

// A gift for players who come back after a long time. Its theme may replace the usual texts.
static bool AboutEngagement(Telling& told) {
    static constexpr std::pair<Text, Text> WORDS[] = {{"[/s.notification_DLCAwarded_upper]", "awardNotifUpper"},
        {"[/s.notification_EventPrizeWon_lower_multi]", "awardNotifLowerMulti"}, {"[s0]", "awardNotifLowerSingle"},
        {"[/s.feed_DLCAwarded_coins]", "awardFeedCoins"},
        {"[/s.feed_DLCAwarded_BlueprintFull]", "awardFeedBlueprintFull"},
        {"[/s.feed_DLCAwarded_SingleBlueprintPiece]", "awardFeedBlueprintPiece"},
        {"[/s.feed_DLCAwarded_BlueprintPieces]", "awardFeedBlueprintPieces"},
        {"[/s.feed_DLCAwarded_multi]", "awardFeedMulti"}, {"[/s.feed_DLCAwarded]", "awardFeedSingle"},
        {"[/s.feed_DLCAwardedPreffited]", "awardFeedSingle"}};

    if (!AboutPrize(told)) return false;
    const std::string themes = "dialog.engagementTextTheme.", named(told.Said.WordOr(7, ""));
    const Context* theme = named.empty() ? nullptr : Context::Root().Exists(themes + named);
    if (!theme) theme = Context::Root().Exists(themes + "ENG_TXT_THM_DEFAULT");
    if (!theme) return true;
    const bool isPlan = Context::Root().GetValueOrElse("objects." + told.Type + ".tag", "") == "Blueprint";
    for (std::string* text : {&told.Notice.Message, &told.Notice.MessageTarget, &told.Feed})
        if (const auto* usual = std::ranges::find(WORDS, *text, &std::pair<Text, Text>::first);
            usual != std::end(WORDS))
            *text = theme->GetNonEmptyStringOrElse(
                isPlan && *text == "[s0]" ? "awardNotifLowerBlueprint" : usual->second, *text);
    return true;
}

// A prize of an event. The message has the id of the object that the player has got: "v,ID,ep,?,?,?,INSTANCE,COUNT,1".
static bool AboutEventPrize(Telling& told) {
    const Text instance = told.Said.Word(6);
    if (!told.SetAboutType(
            Context::Root().GetValueOrElse("instances.base." + std::string(instance) + ".type.type", "")))
        return false;
    int count = 1;
    // If the word isn't a number, the player has got more than one. A count of 2 selects the text for that.
    if (told.Said.Length() > 7 && !FromText(told.Said.Word(7), count)) count = 2;
    if (told.Value("tag") == "Blueprint" && told.Said.WordOr(8, "") == "1")
        count = Context::Root().GetValueOrElse(told.ContextString + ".pieces", 1);
    TellOfPrize(told, PRIZES[0], false, count, instance);
    told.Notice.ScriptId += instance;
    return true;
}

// What the player has got for a friend's code. A tap also shows the player's own code. The message looks like
// "v,-1,sipa,ITEM,COUNT,ID,1,COUNT".
static bool AboutGift(Telling& told) {
    if (!AboutPrize(told)) return false;
    if (told.Said.Length() != 8 || told.Said.Word(6) != "1") return true;
    told.Notice.NoteType = "Social";
    told.Notice.OnClick = Call::Make<&clicks::ShowGift>(nullptr, told.Type, told.Said.Number(7));
    told.SplashCount = 0;  // the dialog about the gift shows this already
    return true;
}

// For things that the player has just got by pressing a button. They need no notice, except boxes, which must be
// opened.
static bool AboutPurchase(Telling& told) {
    if (!AboutPrize(told)) return false;
    if (!told.Box) told.Notice.NoteType.clear();
    return true;
}

// For prizes of events. If the player has just claimed one, only boxes get a notice. Prizes that come by themselves,
// such as those left at an event's end, always get one.
static bool AboutWon(Telling& told) { return EventNotices::HasJustTaken() ? AboutPurchase(told) : AboutPrize(told); }

static bool AboutPack(Telling& told) {
    const std::string themes = "dialog.marketItemPurchTheme.", type(told.Said.What());
    if (!told.SetAboutType(type)) return false;
    const Context* theme = Context::Root().Exists(themes + std::string(told.Said.Word(4)));
    if (!theme) theme = Context::Root().Exists(themes + "PRCH_ITM_NOTIF_DEFAULT");
    if (!theme) return false;
    int count = 1;
    if (!FromText(told.Said.WordOr(5, "1"), count)) count = 1;
    told.Words.SetItem("i0", count);
    const auto say = [&](Text key) {
        const std::string text = told.Expand(theme->GetValueOrElse(key, ""));
        told.Words.SetPlainText("s0", text);
        return count > 1 ? told.Expand("[/s.item_market_multiple_pack_feed_string]") : text;
    };
    told.Notice.Message = theme->GetValueOrElse("notifFirstLine", "");
    told.Words.SetPlainText("lower", say("notifSecondLine"));
    told.Words.SetPlainText("feed", say("feedItemStr"));
    told.Notice.ScriptId += fmt::format("{}_{}_{}", type, told.Said.Word(4), told.Said.Time);
    return true;
}

static bool AboutCampaign(Telling& told) {
    const Text kind = told.Said.What();
    if (!told.SetAbout("themes.triggeredEncounter.tlcRewardTheme." + std::string(told.Said.Word(4)))) return false;
    const char* ofTarget = kind == "target" ? "[targetTitleText]" : "";
    told.Notice.Message = kind == "run" ? "[runthroughTitleText]" : ofTarget;
    told.Notice.ScriptId += std::string(told.Said.Subject()) + "_" + std::string(kind);
    told.Notice.OnClick = Call::Make<&clicks::ShowFeed>(nullptr, "", "");
    return true;
}

static bool AboutPrizeShip(Telling& told) { return AboutType(told) && !told.Value("name").empty(); }

// If the coins belong to an offer of the shop, the offer's notice is shown instead.
static bool AboutCoins(Telling& told) {
    told.Words.SetItem("coins", told.Said.Number(3));
    if (!told.Said.IsCoinOffer()) return true;
    told.Notice.NoteType = "Offer Claimed";
    told.Notice.ScriptId = "offerClaimed";
    told.Notice.Message = "[/s.pack_claimed:U]";
    told.Notice.OnClick = Call::Make<&clicks::ShowFeed>(nullptr, told.Said.Source, "");
    told.IsUrgent = told.Said.IsNew;
    return true;
}

using enum NoticeRow::Ways;
static constexpr NoticeRow PRIZE_NOTICES[] = {
    // clang-format off
    {"aec", &AboutEngagement, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EngagementClaimed_"}, nullptr, 2, STAYS},
    {"apec", &AboutEngagement, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EngagementClaimed_"}, nullptr, 2, STAYS},
    {"plc", &AboutPrize, {"EventPrizeWon", "[s0]"}, {"Blueprint", "DLCPurchased_"}, nullptr, 2, STAYS},
    {"pplc", &AboutPrize, {"EventPrizeWon", "[s0]"}, {"Blueprint", "DLCPurchased_"}, nullptr, 2, STAYS},
    {"zcn", &AboutPrize, {"EventPrizeWon", "[s0]"}, {"Blueprint", "FWRReward_"}, nullptr, 2, STAYS},
    {"eps", &AboutWon, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EPReward_"}, nullptr, 2, STAYS},
    {"epphs", &AboutWon, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EPReward_"}, nullptr, 2, STAYS},
    {"ep", &AboutEventPrize, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EPReward_"}, nullptr, 2, STAYS},
    {"sipa", &AboutGift, {"EventPrizeWon", "[s0]"}, {"Blueprint", "EPReward_"}, nullptr, 2, STAYS},
    {"tlcp", &AboutPrize, {"TLCRewardWon", "[s0]"}},
    {"tlcphp", &AboutPrize, {"TLCRewardWon", "[s0]"}},
    {"tlcrc", &AboutCampaign, {}, {"TLCCollapsedReward", "TLCReward_", "", "[descriptionText]"}, nullptr, 2, STAYS},
    {"mp", &AboutPurchase, {"ItemMarketPurchased", "[s0]"}, {"Blueprint", "IMPurchased_"}, nullptr, 2, ALWAYS_SHOWS},
    {"mpp", &AboutPurchase, {"ItemMarketPurchased", "[s0]"}, {"Blueprint", "IMPurchased_"}, nullptr, 2, ALWAYS_SHOWS},
    {"pp", &AboutPack, {"ItemMarketPurchased", "[feed]"}, {"Blueprint", "ItemMarketPackPurchased_", "", "[lower]"}, nullptr, 2, STAYS},
    {"psr", &AboutPrizeShip, {"FirstWeekRetention", "[/s.dialog_firstweekrewards_shipawarded_visual_title_value]: [name]"},
        // clang-format on
        {"Reward", "FWRReward_", "[/s.dialog_firstweekrewards_shipawarded_visual_title_value]", "[name]"},
        &Calls<&clicks::ShowShips>, 2, STAYS | WITH_ID, "Base"},
    {"pc", &AboutCoins, {"PurchaseCoins", "[/s.engine_purchased_coins_feed]"},
        {"PurchaseCoins", "purchasedCoins", "[/s.engine_purchased_coins_event_line1]",
            "[/s.engine_purchased_coins_event_line2]"},
        nullptr, 15, DUPLICATES, "Base,Planet,Sector", "uicollect"},
};
static const NoticeList PRIZE_LIST(PRIZE_NOTICES);

}  // namespace qd
