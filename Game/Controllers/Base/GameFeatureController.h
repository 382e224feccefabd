#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

// The features that the server has switched on for this player, and a few numbers that it sets. All values are 0 until
// the server has sent them.
class GameFeatureController : public BaseObjectController {
public:
    enum Flag {
        // clang-format off
        FLAG_INVALID = -1, FLAG_RELOCATE, FLAG_EVENTS, FLAG_ALLIANCES, FLAG_LOOT, FLAG_TECH, FLAG_BLUEPRINT_VERSION,
        FLAG_MODULE_VERSION, FLAG_FLEET_COMMANDER_VERSION, FLAG_ALLOW_COOP_PUBLIC_ASSISTANCE,
        FLAG_COST_AMOUNT_DISCOUNT, FLAG_MISSIONS, FLAG_BLOOD_AMBER_COMET, FLAG_CHAT_TRANSLATION,
        FLAG_COMBAT_PING_INTERVAL, FLAG_COMBAT_PING_PERCENT, FLAG_LEVEL_UP_REWARD, FLAG_IGNORE_REPAIRYARD_DAMAGE,
        FLAG_CARGO_THIEF, FLAG_MAX_HULLS, FLAG_UDP_MODE, FLAG_CRAFTING, FLAG_CORE_EXTRACTION, FLAG_RATE_GAME_FEEDBACK,
        FLAG_CHAT_MACRO_VERSION, FLAG_HIDE_COMMERCE_MODULE, FLAG_COMMERCE_MODULE_PURCHASABLE,
        FLAG_COMMERCE_MODULE_UNPURCHASABLE_STATE, FLAG_COIN_SPEND_CONFIRMATION, FLAG_ALLIANCE_FRIENDLY_STATE,
        FLAG_NEW_FLAGSHIP_ESCORT_GATING_RULES, FLAG_MAX_NAME_CHAR, FLAG_MIN_NAME_CHAR, FLAG_VIP,
        FLAG_VIP_MARK_DISPLAY, FLAG_VIP_VISIBILITY_SETTING, FLAG_ATTACK_PROTECTION_WARNING, FLAG_SOCIAL_INVITES,
        FLAG_FRIENDS, FLAG_SOCIAL_FRIENDS, FLAG_DAMAGE_TYPE_VERSION, FLAG_ENABLE_GALLERY_AVATAR, FLAG_TIME_TOKENS,
        FLAG_DYNAMIC_LEVEL_GATING, FLAG_TRIGGERED_OFFER_IAM, FLAG_FLEET_COMMANDER_PVP_XP, FLAG_DEEP_SPACE_UI,
        FLAG_MIN_ALLIANCE_LEVEL, FLAG_TOTAL_PLAYED_TRACKING_THRESHOLD, FLAG_SHOULD_TRACK_FIRST_PVP_BATTLE,
        FLAG_MIN_REMOTE_REPAIR_COST, FLAG_DELAY_PVP_COMBAT, FLAG_BLITZ_PURCHASE_BUTTON_DELAY,
        FLAG_ATTACKABLE_ESCORT_FLEETS, FLAG_NAME_CHANGES_ENABLED,
        // clang-format on
        TOTAL
    };
    // Finds a flag by its name on the server and in the definitions. Returns `FLAG_INVALID` if there is no such flag.
    static Flag GetFeatureFlag(std::string_view name);
    int GetState(Flag flag) const { return flag == FLAG_INVALID ? 0 : mFlagValues[flag]; }
    bool IsEnabled(Flag flag) const { return GetState(flag) != 0; }
    void OnPropertySet(std::string_view name, const Value& value) override;

    // Raised for each value that the server sends, even if it is the old value.
    Event<Flag, int> OnFlagChanged;
private:
    struct FlagRow;
    static const FlagRow FLAGS[TOTAL];
    static constexpr Logger log = Log::GetLoggerForClass<GameFeatureController>();
    std::array<int, TOTAL> mFlagValues{};
};

}  // namespace qd
