// The names that servers and definitions use for the things of a player's base.
#pragma once
#include <algorithm>
#include <string_view>

namespace qd::BaseNames {

using Name = std::string_view;

// ---- Kinds of objects: the "tag" of their definition, else its id ----

inline constexpr Name TAG_MODULE = "Module", TAG_OUTPOST = "Outpost", TAG_SHIPFACTORY = "ShipFactory",
                      TAG_REPAIRYARD = "RepairYard", TAG_RESEARCH = "Research", TAG_MINEFEILD = "Minefield",
                      TAG_PRODUCTION = "Production", TAG_GOLDMINE = "GoldMine", TAG_WORKSHOP = "Workshop",
                      TAG_ACADEMY = "Academy", TAG_PLAYER_INFO = "PlayerInfo", TAG_EMPTYHULL = "EmptyHull",
                      TAG_STORE = "Store", TAG_BUY_COINS = "BuyCoins", TAG_ALLIANCE = "BaseAlliance",
                      TAG_GAME_FEATURES = "GameFeatures", TAG_BASE_FEED = "PersistingEventMessageManager",
                      TAG_SCRIPT_TRIGGER_SYS = "ScriptTriggerSystem", TAG_ACHIEVEMENTS = "Achievements",
                      TAG_RATE_GAME = "RateGameTracker", TAG_TIMED_SALE = "TimedSale", TAG_CONSUMABLE = "Consumable",
                      TAG_MYSTERY_BOX = "MysteryBox", TAG_RESOURCE = "Resource",
                      TAG_PURCHASE_MANAGER = "PurchaseManager", TAG_PEAK_PLAY = "ZezuRodu",
                      TAG_ITEM_MARKET = "ItemMarket", TAG_SOCIAL_INVITE = "SocialInviteSystem",
                      TAG_FIRST_WEEK_RETENTION = "FirstWeekRetention",
                      TAG_MAINTENANCE_ANNOUNCER = "MaintenanceAnnouncer", TAG_NEW_INCENTIVE = "NewPlayerIncentive",
                      TAG_VIP_INCENTIVES = "VIP", TAG_TIME_TOKEN = "TimeToken";

// The tags that count as modules. Having a constant above isn't enough: `TAG_STORE` and
// `TAG_ALLIANCE` aren't in this list, so `IsIn` is false for them. A new kind of module has to be
// entered here by hand.
inline constexpr Name MODULE_TAGS_ALL[] = {TAG_MODULE, TAG_OUTPOST, TAG_SHIPFACTORY, TAG_REPAIRYARD, TAG_RESEARCH,
    TAG_MINEFEILD, TAG_PRODUCTION, TAG_GOLDMINE, TAG_WORKSHOP, TAG_ACADEMY};

// Kinds of objects that have one main object in each base. `GetMainBaseObject` finds it.
inline constexpr Name MAIN_BASE_OBJECTS[] = {TAG_PLAYER_INFO, TAG_OUTPOST, TAG_SHIPFACTORY, TAG_REPAIRYARD,
    TAG_EMPTYHULL, TAG_SCRIPT_TRIGGER_SYS, TAG_WORKSHOP, TAG_PURCHASE_MANAGER, TAG_PEAK_PLAY, TAG_ITEM_MARKET,
    TAG_SOCIAL_INVITE, TAG_MAINTENANCE_ANNOUNCER, TAG_NEW_INCENTIVE, TAG_VIP_INCENTIVES, TAG_GAME_FEATURES,
    TAG_BASE_FEED};

// The data tree also has these objects under names that don't change, such as "instances.base.Ore" and
// "instances.base.Outpost".
inline constexpr Name STATIC_CONTEXT_LINK_BY_TYPE[] = {TAG_RESOURCE, "Coins", TAG_PLAYER_INFO, TAG_VIP_INCENTIVES,
    TAG_SCRIPT_TRIGGER_SYS, TAG_ACHIEVEMENTS, TAG_SOCIAL_INVITE};
// No name is in both of these lists. They also differ from `MAIN_BASE_OBJECTS`: `TAG_EMPTYHULL`
// and `TAG_BASE_FEED` are main objects without a fixed name here, while `TAG_STORE` has a fixed
// name but isn't a main object.
inline constexpr Name STATIC_CONTEXT_LINK_BY_KIND[] = {TAG_OUTPOST, TAG_REPAIRYARD, TAG_SHIPFACTORY, TAG_STORE,
    TAG_FIRST_WEEK_RETENTION, TAG_BUY_COINS, TAG_ALLIANCE, TAG_GAME_FEATURES, TAG_WORKSHOP, TAG_PEAK_PLAY,
    TAG_ITEM_MARKET, TAG_MAINTENANCE_ANNOUNCER, TAG_PURCHASE_MANAGER, TAG_NEW_INCENTIVE};

// ---- Resources ----

inline constexpr Name RESOURCE_ORE = "Ore", RESOURCE_RADS = "Rads", RESOURCE_ZYN = "Zyn", RESOURCE_VOID = "Void",
                      RESOURCE_AMBER = "Amber", RESOURCE_COINS = "Coins", RESOURCE_TIME = "Time",
                      RESOURCE_TEMPORALSHARD = "TemporalShard";
// A subset of `RESOURCE_TYPES_ALL`, in the same order. Amber, coins, time and temporal shards are
// missing here, so code that walks this list passes them over.
inline constexpr Name RESOURCE_TYPES_MAIN[] = {RESOURCE_ORE, RESOURCE_RADS, RESOURCE_ZYN, RESOURCE_VOID};
// Holds each `RESOURCE_` constant above. Nothing ties the two together, so a new constant has to
// be added here as well.
inline constexpr Name RESOURCE_TYPES_ALL[] = {RESOURCE_ORE, RESOURCE_RADS, RESOURCE_ZYN, RESOURCE_VOID, RESOURCE_AMBER,
    RESOURCE_COINS, RESOURCE_TIME, RESOURCE_TEMPORALSHARD};

// ---- Long works: their queues, and the processes that modules run ----

inline constexpr Name BUILD_QUEUE_BUILD = "build", BUILD_QUEUE_EDIT = "edit", BUILD_QUEUE_RESEARCH = "research",
                      BUILD_QUEUE_RESEARCH_TAL = "research_TAL", BUILD_QUEUE_RESEARCH_NAL = "research_NAL",
                      BUILD_QUEUE_RESEARCH_WEL = "research_WEL", BUILD_QUEUE_RESEARCH_ACA = "research_ACA",
                      BUILD_QUEUE_SHIP_CONSTRUCTION = "shipconstruction", BUILD_QUEUE_REPAIR = "repair",
                      BUILD_QUEUE_CRAFTING = "craft";
// `BUILD_QUEUE_RESEARCH` isn't among them, but the four research queues with a suffix are: `IsIn`
// finds "research_TAL" here, but not "research".
inline constexpr Name BUILD_QUEUES[] = {BUILD_QUEUE_BUILD, BUILD_QUEUE_EDIT, BUILD_QUEUE_RESEARCH_TAL,
    BUILD_QUEUE_RESEARCH_NAL, BUILD_QUEUE_RESEARCH_WEL, BUILD_QUEUE_RESEARCH_ACA, BUILD_QUEUE_SHIP_CONSTRUCTION,
    BUILD_QUEUE_REPAIR, BUILD_QUEUE_CRAFTING};
// These names can't be exchanged for those of `BUILD_QUEUES`, though "build", "craft" and "repair"
// are in both. "edit" is only a queue, "upgrade" is only a process, and "research" stands here
// without a suffix.
inline constexpr Name MODULE_PROCESS_QUEUE_NAMES[] = {
    "build", "concomp", "conship", "craft", "repairfleet", "repair", "research", "upgrade", "refitship"};

// Compares whole texts, including upper and lower case: "outpost" doesn't match "Outpost", and
// "Coins" doesn't match "BuyCoins". `names` is taken by reference so that an array keeps its
// length; as a pointer it would have no `std::end`.
constexpr bool IsIn(const auto& names, Name name) { return std::ranges::find(names, name) != std::end(names); }

}  // namespace qd::BaseNames
