// Notices about items that the player has found, made or received.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/BattleToastDuplicates.h"
#include "Game/UIControllers/Events/NoticeClicks.h"
#include "Game/UIControllers/Events/StoredNotice.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// ---- Blueprints: "v,ID,bpp,BLU_X,PIECES" ----

// For a notice about a blueprint. Its picture shows what the player can build with the blueprint.
static bool PrepareBlueprint(NoticeContent& content) {
    const std::string type(content.Stored.About());
    if (!content.SetAbout("objects." + type + ".finalItemType") && !PrepareType(content)) return false;
    content.Type = type;
    const int count = content.Stored.NumberOr(4, 1);
    content.SetCount(count);
    content.SummaryCount = count;
    if (content.Stored.IsCoinOffer() && content.Stored.ShowsSplash) content.RewardCount = count;
    return true;
}

// Whether the player is opening boxes. They see the contents in a dialog, so no notices are needed.
static bool IsOpeningBoxes() {
    return MysteryBoxController::IsTaking() || Context::Root().Exists("dialog.allBoxesPopup");
}

static bool PreparePieces(NoticeContent& content) {
    if (!PrepareBlueprint(content)) return false;
    if (IsOpeningBoxes()) content.Notice.NoteType.clear();
    if (BattleToastDuplicates::IsToastExpected()) BattleToastDuplicates::Add(content.Notice);
    if (content.Count < 2) return true;
    content.Feed = "[/s.feed_BlueprintFoundQuantity]";
    content.Notice.Message = "[/s.notification_BlueprintPieceQuantity_upper]";
    return true;
}

// For the news that the player has got an item by buying an instant victory. If the player now has more pieces of a
// blueprint than they need, the news say that the blueprint is complete.
static bool PrepareBlitzReward(NoticeContent& content) {
    int count = 0;
    if (content.Stored.Length() < 5 || !PrepareType(content)) return false;
    if (!FromText(content.Stored.Word(4), count)) count = 0;
    const Context& type = Context::Root().At(content.ContextString);
    const int pieces = type.GetValueOrElse("pieces", std::numeric_limits<int>::max());
    const bool isWhole = count > pieces || type.GetValueOrElse("instance.curPieces", 0) > pieces;
    const bool isPlan = content.Value("tag") == "Blueprint"
        && content.SetAbout(content.ContextString + ".finalItemType");
    content.SetCount(count, isPlan ? "[nameAndLevel]" : "[finalItemType.nameAndLevel]");
    if (isPlan && isWhole) content.Feed = "[/s.feed_DLCAwarded_BlueprintFull]";
    else if (isPlan)
        content.Feed = count > 1 ? "[/s.feed_DLCAwarded_BlueprintPieces]" : "[/s.feed_DLCAwarded_SingleBlueprintPiece]";
    return true;
}

// ---- Boxes. The notice is shown as long as the box exists ----

static bool PrepareClosedBox(NoticeContent& content) { return content.SetAboutType(content.Stored.FeedWord(3)); }

static bool PrepareWaitingBox(NoticeContent& content) {
    const std::string id(content.Stored.About());
    const Ref<MysteryBoxController> box = FindInBase<MysteryBoxController>(id);
    const std::string type = box && !box->IsDisposed() ? box->Node().GetValueOrElse("type.type", "") : "";
    // the mission itself shows the box that it brings
    if (type.empty() || type == "BOX_MISS_01" || !content.SetAboutType(type)) return false;
    content.Box = box;
    content.Notice.OnClick = Call::Make<&clicks::OpenBox>(nullptr, id, type);
    return true;
}

// ---- Recipes: "vp,...,RECIPE_A;RECIPE_B,|" ----

static bool PrepareRecipe(NoticeContent& content) {
    const std::string_view recipes = content.Stored.LastFeedWord();
    const bool hasSeveral = recipes.find(';') != recipes.npos;
    if (!content.SetAboutType(content.Stored.FeedWordOr(4, "").empty() ? recipes : content.Stored.FeedWord(3)))
        return false;
    if (content.Value("tag") == "Recipe" && content.Value("deprecated") == "1") return false;
    if (hasSeveral)
        content.Feed = "[/s.feed_MultiRecipeDiscovered]",
        content.Notice.Message = "[/s.notification_MultiRecipeDiscovered_upper]";
    content.Notice.ScriptId += content.Type;
    content.Notice.OnClick = Call::Make<&clicks::ShowRecipes>(nullptr, recipes, content.Type);
    // shows the name of the product, which may differ from the recipe's name
    if (const std::string product = content.Value("product"); !product.empty()) content.SetAboutType(product);
    return true;
}

// ---- Time tokens that expire ----

static bool PrepareToken(NoticeContent& content) {
    content.Notice.NoteType += content.Stored.About();
    return PrepareType(content);
}

// ---- Items from offers. The message also contains the type, since the item may be used up ----

static bool PrepareOffered(NoticeContent& content, int count, std::string_view name = "[nameAndLevel]") {
    if (!content.SetAboutType(content.Stored.FeedWordOr(3, ""))
        && !content.SetAbout("instances.base." + std::string(content.Stored.About()) + ".type"))
        return false;
    content.SetCount(count, name);
    if (content.Stored.IsCoinOffer() && content.Stored.ShowsSplash) content.RewardCount = count;
    return true;
}

static void SaySeveral(NoticeContent& content) {
    if (content.Count < 2) return;
    for (std::string* text : {&content.Notice.Message, &content.Notice.MessageTarget, &content.Feed})
        text->insert(text->size() - 1, "_multi");
}

static bool PrepareOfferedItem(NoticeContent& content) {
    if (!PrepareOffered(content, content.Stored.NumberOr(4, 1))) return false;
    SaySeveral(content);
    return true;
}

static bool PrepareOfferedShip(NoticeContent& content) {
    if (!PrepareOffered(content, content.Stored.NumberOr(4, 1), "[name]")) return false;
    SaySeveral(content);
    if (content.Stored.Code() == "nphz" && content.Count > 1) content.Feed = "[/s.feed_preffited_ship_acquired_multi]";
    return true;
}

static bool PrepareOfferedCommander(NoticeContent& content) {
    if (!PrepareOffered(content, 1)) return false;
    if (content.Stored.ShowsSplash) content.RewardCount = 1;
    return true;
}

static bool PrepareExperience(NoticeContent& content) {
    if (!PrepareOffered(content, content.Stored.NumberOr(4, 0))) return false;
    content.Notice.ScriptId += content.Type;
    if (content.Stored.ShowsSplash) content.RewardCount = content.Count;
    return true;
}

// ---- Commanders: "vp,MILLISECONDS,1,CMD_REB_01,LEVEL,|,..." ----

static bool PrepareCommander(NoticeContent& content) {
    if (!content.SetAboutType(content.Stored.FeedWord(3))) return false;
    content.Notice.ScriptId += content.Type;
    content.SetCount(1, "[name]");
    return true;
}

static bool PreparePromotion(NoticeContent& content) {
    int level = 0;
    if (!FromText(content.Stored.FeedWord(4), level)) throw BadLine("a commander's level isn't a number");
    if (!PrepareCommander(content)) return false;
    content.Words.SetItem("i0", level);
    return true;
}

// ---- The black market ----

static bool PrepareMarket(NoticeContent& content) {
    if (content.Stored.Length() < 4 || !PrepareType(content)) return false;
    int count = 1;
    if (content.Stored.Length() > 4 && !FromText(content.Stored.Word(4), count)) count = 0;
    content.SetCount(count);
    content.FeedType = content.Stored.WordOr(5, "BlackMarket");
    content.Words.SetItem("s1", content.Value("invCategory") == "Part" ? " [/s.consumable_part_name]" : "");
    const bool isToken = content.Value("tag") == "Consumable",
               isShip = content.Value("tag") == "Hull" || content.Value("blueprintTypeStr") == "Form";
    if (isToken)
        content.Feed = count > 1 ? "[/s.feed_blackMarketPurchaseTokenMultiple]" : "[/s.feed_blackMarketPurchaseToken]";
    else if (count > 1) content.Feed = "[/s.feed_blackMarketPurchaseHullMultiple]";
    if (isToken) content.OnFeedClick = Calls<&clicks::ShowInWorkshop>(content);
    else if (isShip) content.OnFeedClick = Calls<&clicks::ShowShips>(content);
    return true;
}

using enum NoticeKind::Option;
static constexpr std::string_view HOME = "Base,Planet,Sector";
static constexpr NoticeKind ITEM_NOTICES[] = {
    {"bpp", &PreparePieces, {"Blueprint", "[/s.feed_BlueprintFound]"},
        {"Blueprint", "blueprintPiece.", "[/s.notification_BlueprintPiece_upper]", "[/s.notification_Blueprint_lower]"},
        &Calls<&clicks::ShowBlueprint>, 20, WITH_ID, HOME, "uiblueprintpiece"},
    {"bpc", &PrepareBlueprint, {"Blueprint", "[/s.feed_BlueprintComplete]"},
        {"Blueprint", "blueprint.", "[/s.notification_BlueprintComplete_upper]", "[/s.notification_Blueprint_lower]"},
        &Calls<&clicks::ShowBlueprint>, 20, STAYS | WITH_ID, HOME, "uiblueprintcomplete"},
    {"btzc", &PrepareBlitzReward, {"Base", "[/s.blitz_aggregate_feed]"}},

    {"myf", &PrepareClosedBox, {"Base", "[/s.feed_mysteryBox_refund]"}},
    {"myc", &PrepareClosedBox, {"Base", "[/s.feed_mysteryBox_claim]"}},
    {"mbrc", &PrepareWaitingBox, {},
        {"MysteryBoxReadyClaim", "MysteryBoxReadyClaim_", "[/s.loot_box_acquired]", "[name]"}, nullptr, 20,
        STAYS | URGENT | DUPLICATES | WITH_ID},
    {"dc", &PrepareRecipe, {"Recipe", "[/s.feed_RecipeDiscovered]"},
        {"Craft", "recipe.", "[/s.notification_RecipeDiscovered_upper]", "[nameAndLevel]"}},
    {"dmc", &PrepareRecipe, {"Recipe", "[/s.feed_RecipeDiscovered]"},
        {"Craft", "recipe.", "[/s.notification_RecipeDiscovered_upper]", "[nameAndLevel]"}},
    {"ttx", &PrepareToken, {},
        {"TimeTokenExpired_", "timetokens", "[/s.notification_timetoken_expired]", "[nameAndLevel]"},
        &Calls<&clicks::ShowTimeTokens>, 20, URGENT},
    {"ttnx", &PrepareToken, {},
        {"TimeTokenExpiring_", "timetokens", "[/s.notification_timetoken_expiring]", "[nameAndLevel]"},
        &Calls<&clicks::ShowTimeTokens>, 20, URGENT},

    // clang-format off
    {"nhz", &PrepareOfferedShip, {"Ship", "[/s.feed_ship_acquired]"},
        {"Ship", "shipComplete.", "[/s.notif_ship_acquired_upper]", "[/s.notif_ship_acquired_lower]"}, &Calls<&clicks::ShowShips>, 20, WITH_ID, "Base"},
    {"nphz", &PrepareOfferedShip, {"Ship", "[/s.feed_prefitted_ship_acquired]"},
        {"Ship", "shipComplete.", "[/s.notif_prefitted_ship_acquired_upper]", "[/s.notif_ship_acquired_lower]"},
        // clang-format on
        &Calls<&clicks::ShowShips>, 20, WITH_ID, "Base"},
    {"ttc", &PrepareOfferedItem, {"Ship", "[/s.feed_generic_acquired]"},
        {"Ship", "shipComplete.", "[/s.notif_generic_acquired_upper]", "[/s.notif_generic_acquired_lower]"},
        &Calls<&clicks::ShowInWorkshop>, 20, WITH_ID, "Base"},
    {"ntz", &PrepareOfferedItem, {"Ship", "[/s.feed_generic_acquired]"},
        {"Ship", "shipComplete.", "[/s.notif_generic_acquired_upper]", "[/s.notif_generic_acquired_lower]"},
        &Calls<&clicks::ShowInWorkshop>, 20, WITH_ID, "Base"},
    {"fcc", &PrepareOfferedCommander, {"FleetCommander", "[/s.feed_generic_acquired]"},
        {"Ship", "shipComplete.", "[/s.notif_generic_acquired_upper]", "[/s.notif_generic_acquired_lower]"},
        &Calls<&clicks::ShowCommanders>, 20, WITH_ID, "Base"},
    {"fcxpc", &PrepareExperience, {"FleetCommander", "[/s.feed_FleetCommanderGainXP]"},
        {"FleetCommanderGainXP", "FleetCommanderGainXP_", "[/s.notification_fleet_commander_gain_xp_upper]",
            "[/s.notification_fleet_commander_gain_xp_lower]"},
        &Calls<&clicks::ShowCommanders>, 20, DUPLICATES, "Base"},
    {"fca", &PrepareCommander, {"FleetCommander", "[/s.feed_FleetCommanderAcquired]"},
        {"FleetCommander", "FleetCommanderAcquired_", "[/s.notification_fleet_commander_acquired_upper]",
            "[/s.notification_fleet_commander_acquired_lower]"},
        &Calls<&clicks::ShowCommanders>, 15},
    {"fclu", &PreparePromotion, {"FleetCommander", "[/s.feed_FleetCommanderLevelUp]"},
        {"FleetCommander", "FleetCommanderLevelUp_", "[/s.notification_fleet_commander_level_up_upper]",
            "[/s.notification_fleet_commander_level_up_lower]"},
        &Calls<&clicks::ShowCommanders>, 15},
    {"pss", &PrepareMarket, {"BlackMarket", "[/s.feed_blackMarketPurchaseHull]"}},
};
static const NoticeKinds ITEM_LIST(ITEM_NOTICES);

}  // namespace qd
