// Notices about items that the player has found, made or received.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/BattleToastNotices.h"
#include "Game/UIControllers/Events/NoticeClicks.h"
#include "Game/UIControllers/Events/StoredNotice.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// ---- Blueprints: "v,ID,bpp,BLU_X,PIECES" ----

// A notice about a blueprint shows the picture of what can be built with it.
static bool AboutBlueprint(Telling& told) {
    const std::string type(told.Said.What());
    if (!told.SetAbout("objects." + type + ".finalItemType") && !AboutType(told)) return false;
    told.Type = type;
    const int count = told.Said.NumberOr(4, 1);
    told.SetCount(count);
    told.Pieces = count;
    if (told.Said.IsCoinOffer() && told.Said.ShowsSplash) told.SplashCount = count;
    return true;
}

// Whether the player is opening boxes. A dialog shows what is in them then, so there are no notices.
static bool IsOpeningBoxes() {
    return MysteryBoxController::IsTaking() || Context::Root().Exists("dialog.allBoxesPopup");
}

static bool AboutPieces(Telling& told) {
    if (!AboutBlueprint(told)) return false;
    if (IsOpeningBoxes()) told.Notice.NoteType.clear();
    if (BattleToastNotices::IsToastExpected()) BattleToastNotices::Add(told.Notice);
    if (told.Count < 2) return true;
    told.Feed = "[/s.feed_BlueprintFoundQuantity]";
    told.Notice.Message = "[/s.notification_BlueprintPieceQuantity_upper]";
    return true;
}

// Further attacks may bring more pieces than the blueprint needs. The notice then says that the blueprint is complete.
static bool AboutBlitzReward(Telling& told) {
    int count = 0;
    if (told.Said.Length() < 5 || !AboutType(told)) return false;
    if (!FromText(told.Said.Word(4), count)) count = 0;
    const Context& type = *Context::Root().Exists(told.ContextString);
    const int pieces = type.GetValueOrElse("pieces", std::numeric_limits<int>::max());
    const bool isWhole = count > pieces || type.GetValueOrElse("instance.curPieces", 0) > pieces;
    const bool isPlan = told.Value("tag") == "Blueprint" && told.SetAbout(told.ContextString + ".finalItemType");
    told.SetCount(count, isPlan ? "[nameAndLevel]" : "[finalItemType.nameAndLevel]");
    if (isPlan && isWhole) told.Feed = "[/s.feed_DLCAwarded_BlueprintFull]";
    else if (isPlan)
        told.Feed = count > 1 ? "[/s.feed_DLCAwarded_BlueprintPieces]" : "[/s.feed_DLCAwarded_SingleBlueprintPiece]";
    return true;
}

// ---- Boxes. The notice stays until the box is gone ----

static bool AboutClosedBox(Telling& told) { return told.SetAboutType(told.Said.Kept(3)); }

static bool AboutWaitingBox(Telling& told) {
    const std::string id(told.Said.What());
    const Ref<MysteryBoxController> box = FindInBase<MysteryBoxController>(id);
    const std::string type = box && !box->IsDisposed() ? box->Node().GetValueOrElse("type.type", "") : "";
    // boxes from missions are shown by the missions themselves
    if (type.empty() || type == "BOX_MISS_01" || !told.SetAboutType(type)) return false;
    told.Box = box;
    told.Notice.OnClick = Call::Make<&clicks::OpenBox>(nullptr, id, type);
    return true;
}

// ---- Recipes: "vp,...,RECIPE_A;RECIPE_B,|" ----

static bool AboutRecipe(Telling& told) {
    const std::string_view recipes = told.Said.LastKept();
    const bool hasSeveral = recipes.find(';') != recipes.npos;
    if (!told.SetAboutType(told.Said.KeptOr(4, "").empty() ? recipes : told.Said.Kept(3))) return false;
    if (told.Value("tag") == "Recipe" && told.Value("deprecated") == "1") return false;
    if (hasSeveral)
        told.Feed = "[/s.feed_MultiRecipeDiscovered]",
        told.Notice.Message = "[/s.notification_MultiRecipeDiscovered_upper]";
    told.Notice.ScriptId += told.Type;
    told.Notice.OnClick = Call::Make<&clicks::ShowRecipes>(nullptr, recipes, told.Type);
    // The recipe of a refit kit has the ship's name, so the notice shows the product's name instead.
    if (const std::string product = told.Value("product"); !product.empty()) told.SetAboutType(product);
    return true;
}

// ---- Time tokens that run out ----

static bool AboutToken(Telling& told) {
    told.Notice.NoteType += told.Said.What();
    return AboutType(told);
}

// ---- From offers: the type is kept beside the object, which may be used up by now ----

static bool AboutOffered(Telling& told, int count, std::string_view name = "[nameAndLevel]") {
    if (!told.SetAboutType(told.Said.KeptOr(3, ""))
        && !told.SetAbout("instances.base." + std::string(told.Said.What()) + ".type"))
        return false;
    told.SetCount(count, name);
    if (told.Said.IsCoinOffer() && told.Said.ShowsSplash) told.SplashCount = count;
    return true;
}

static void SaySeveral(Telling& told) {
    if (told.Count < 2) return;
    for (std::string* text : {&told.Notice.Message, &told.Notice.MessageTarget, &told.Feed})
        text->insert(text->size() - 1, "_multi");
}

static bool AboutOfferedItem(Telling& told) {
    if (!AboutOffered(told, told.Said.NumberOr(4, 1))) return false;
    SaySeveral(told);
    return true;
}

static bool AboutOfferedShip(Telling& told) {
    if (!AboutOffered(told, told.Said.NumberOr(4, 1), "[name]")) return false;
    SaySeveral(told);
    if (told.Said.Code() == "nphz" && told.Count > 1) told.Feed = "[/s.feed_preffited_ship_acquired_multi]";
    return true;
}

static bool AboutOfferedCommander(Telling& told) {
    if (!AboutOffered(told, 1)) return false;
    if (told.Said.ShowsSplash) told.SplashCount = 1;
    return true;
}

static bool AboutExperience(Telling& told) {
    if (!AboutOffered(told, told.Said.NumberOr(4, 0))) return false;
    told.Notice.ScriptId += told.Type;
    if (told.Said.ShowsSplash) told.SplashCount = told.Count;
    return true;
}

// ---- Commanders: "vp,MILLISECONDS,1,CMD_REB_01,LEVEL,|,..." ----

static bool AboutCommander(Telling& told) {
    if (!told.SetAboutType(told.Said.Kept(3))) return false;
    told.Notice.ScriptId += told.Type;
    told.SetCount(1, "[name]");
    return true;
}

static bool AboutPromotion(Telling& told) {
    int level = 0;
    if (!FromText(told.Said.Kept(4), level)) throw BadLine("a commander's level isn't a number");
    if (!AboutCommander(told)) return false;
    told.Words.SetItem("i0", level);
    return true;
}

// ---- The black market ----

static bool AboutMarket(Telling& told) {
    if (told.Said.Length() < 4 || !AboutType(told)) return false;
    int count = 1;
    if (told.Said.Length() > 4 && !FromText(told.Said.Word(4), count)) count = 0;
    told.SetCount(count);
    told.FeedType = told.Said.WordOr(5, "BlackMarket");
    told.Words.SetItem("s1", told.Value("invCategory") == "Part" ? " [/s.consumable_part_name]" : "");
    const bool isToken = told.Value("tag") == "Consumable",
               isShip = told.Value("tag") == "Hull" || told.Value("blueprintTypeStr") == "Form";
    if (isToken)
        told.Feed = count > 1 ? "[/s.feed_blackMarketPurchaseTokenMultiple]" : "[/s.feed_blackMarketPurchaseToken]";
    else if (count > 1) told.Feed = "[/s.feed_blackMarketPurchaseHullMultiple]";
    if (isToken) told.OnFeedClick = Calls<&clicks::ShowInWorkshop>(told);
    else if (isShip) told.OnFeedClick = Calls<&clicks::ShowShips>(told);
    return true;
}

using enum NoticeRow::Ways;
static constexpr std::string_view HOME = "Base,Planet,Sector";
static constexpr NoticeRow ITEM_NOTICES[] = {
    {"bpp", &AboutPieces, {"Blueprint", "[/s.feed_BlueprintFound]"},
        {"Blueprint", "blueprintPiece.", "[/s.notification_BlueprintPiece_upper]", "[/s.notification_Blueprint_lower]"},
        &Calls<&clicks::ShowBlueprint>, 20, WITH_ID, HOME, "uiblueprintpiece"},
    {"bpc", &AboutBlueprint, {"Blueprint", "[/s.feed_BlueprintComplete]"},
        {"Blueprint", "blueprint.", "[/s.notification_BlueprintComplete_upper]", "[/s.notification_Blueprint_lower]"},
        &Calls<&clicks::ShowBlueprint>, 20, STAYS | WITH_ID, HOME, "uiblueprintcomplete"},
    {"btzc", &AboutBlitzReward, {"Base", "[/s.blitz_aggregate_feed]"}},

    {"myf", &AboutClosedBox, {"Base", "[/s.feed_mysteryBox_refund]"}},
    {"myc", &AboutClosedBox, {"Base", "[/s.feed_mysteryBox_claim]"}},
    {"mbrc", &AboutWaitingBox, {},
        {"MysteryBoxReadyClaim", "MysteryBoxReadyClaim_", "[/s.loot_box_acquired]", "[name]"}, nullptr, 20,
        STAYS | URGENT | DUPLICATES | WITH_ID},
    {"dc", &AboutRecipe, {"Recipe", "[/s.feed_RecipeDiscovered]"},
        {"Craft", "recipe.", "[/s.notification_RecipeDiscovered_upper]", "[nameAndLevel]"}},
    {"dmc", &AboutRecipe, {"Recipe", "[/s.feed_RecipeDiscovered]"},
        {"Craft", "recipe.", "[/s.notification_RecipeDiscovered_upper]", "[nameAndLevel]"}},
    {"ttx", &AboutToken, {},
        {"TimeTokenExpired_", "timetokens", "[/s.notification_timetoken_expired]", "[nameAndLevel]"},
        &Calls<&clicks::ShowTimeTokens>, 20, URGENT},
    {"ttnx", &AboutToken, {},
        {"TimeTokenExpiring_", "timetokens", "[/s.notification_timetoken_expiring]", "[nameAndLevel]"},
        &Calls<&clicks::ShowTimeTokens>, 20, URGENT},

    // clang-format off
    {"nhz", &AboutOfferedShip, {"Ship", "[/s.feed_ship_acquired]"},
        {"Ship", "shipComplete.", "[/s.notif_ship_acquired_upper]", "[/s.notif_ship_acquired_lower]"}, &Calls<&clicks::ShowShips>, 20, WITH_ID, "Base"},
    {"nphz", &AboutOfferedShip, {"Ship", "[/s.feed_prefitted_ship_acquired]"},
        {"Ship", "shipComplete.", "[/s.notif_prefitted_ship_acquired_upper]", "[/s.notif_ship_acquired_lower]"},
        // clang-format on
        &Calls<&clicks::ShowShips>, 20, WITH_ID, "Base"},
    {"ttc", &AboutOfferedItem, {"Ship", "[/s.feed_generic_acquired]"},
        {"Ship", "shipComplete.", "[/s.notif_generic_acquired_upper]", "[/s.notif_generic_acquired_lower]"},
        &Calls<&clicks::ShowInWorkshop>, 20, WITH_ID, "Base"},
    {"ntz", &AboutOfferedItem, {"Ship", "[/s.feed_generic_acquired]"},
        {"Ship", "shipComplete.", "[/s.notif_generic_acquired_upper]", "[/s.notif_generic_acquired_lower]"},
        &Calls<&clicks::ShowInWorkshop>, 20, WITH_ID, "Base"},
    {"fcc", &AboutOfferedCommander, {"FleetCommander", "[/s.feed_generic_acquired]"},
        {"Ship", "shipComplete.", "[/s.notif_generic_acquired_upper]", "[/s.notif_generic_acquired_lower]"},
        &Calls<&clicks::ShowCommanders>, 20, WITH_ID, "Base"},
    {"fcxpc", &AboutExperience, {"FleetCommander", "[/s.feed_FleetCommanderGainXP]"},
        {"FleetCommanderGainXP", "FleetCommanderGainXP_", "[/s.notification_fleet_commander_gain_xp_upper]",
            "[/s.notification_fleet_commander_gain_xp_lower]"},
        &Calls<&clicks::ShowCommanders>, 20, DUPLICATES, "Base"},
    {"fca", &AboutCommander, {"FleetCommander", "[/s.feed_FleetCommanderAcquired]"},
        {"FleetCommander", "FleetCommanderAcquired_", "[/s.notification_fleet_commander_acquired_upper]",
            "[/s.notification_fleet_commander_acquired_lower]"},
        &Calls<&clicks::ShowCommanders>, 15},
    {"fclu", &AboutPromotion, {"FleetCommander", "[/s.feed_FleetCommanderLevelUp]"},
        {"FleetCommander", "FleetCommanderLevelUp_", "[/s.notification_fleet_commander_level_up_upper]",
            "[/s.notification_fleet_commander_level_up_lower]"},
        &Calls<&clicks::ShowCommanders>, 15},
    {"pss", &AboutMarket, {"BlackMarket", "[/s.feed_blackMarketPurchaseHull]"}},
};
static const NoticeList ITEM_LIST(ITEM_NOTICES);

}  // namespace qd
