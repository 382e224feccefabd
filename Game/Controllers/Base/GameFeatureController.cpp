/*
 * Keeps the server's feature values as whole numbers and passes them on to the parts of the client
 * that depend on them. A value arrives in `OnPropertySet`, which finds its row in `FLAGS` by name
 * and stores the number under the row's index. The row's `OnChange`, the refresh of missions or of
 * the bridge, and `OnFlagChanged` come after that, so they can already read the new state through
 * `GetState`.
 */
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Engine/Comms/PingSampler.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// `RootView` has its own numbers for these two flags. If a new flag shifts them on one side only,
// the build stops here.
static_assert(doors::RootView::FLAG_UDP_MODE == GameFeatureController::FLAG_UDP_MODE
    && doors::RootView::FLAG_MODULE_VERSION == GameFeatureController::FLAG_MODULE_VERSION);

static void CloseDialogsIfOff(int value, std::initializer_list<std::string_view> tags) {
    if (value == 0)
        for (const std::string_view tag : tags) UIManager::Inst().CloseDialogWithTag(tag);
}

// `OnChange` is null for a flag that needs no immediate action. It is a plain function pointer, so
// a handler can't capture the controller.
struct GameFeatureController::FlagRow {
    std::string_view Name;
    void (*OnChange)(int value) = nullptr;
};

// The position of a row is its flag: "missions" is row 10, which is `FLAG_MISSIONS`. The compiler
// rejects too many rows but not a missing one, which would shift the flags after it and leave a
// row with an empty name at the end.
const GameFeatureController::FlagRow GameFeatureController::FLAGS[] = {
    // in the order of `Flag`
    {"relocation",
        [](int value) { CloseDialogsIfOff(value, {"Relocation", "RelocationFriends", "RelocationBlocker"}); }},
    {"events", [](int value) { CloseDialogsIfOff(value, {"EventDialog"}); }},
    {"alliances", [](int value) { CloseDialogsIfOff(value, {"Alliance"}); }}, {"loot"}, {"tech"}, {"blueprint_version"},
    {"module_version"}, {"fleet_commander_version"}, {"allow_coop_public_assistance"},
    // clang-format on
    {"cost_discount",
        [](int value) {
            log.Info("Updating cost discount enabled: ", value);
            doors::RootView::SetCostDiscountEnabled(value != 0);
        }},
    // clang-format off
    {"missions"}, {"blood_amber_comet"}, {"chat_translation"},
    {"combat_ping_interval", [](int value) { PingSampler::Inst().Init(value); }},
    {"combat_ping_percent", [](int value) { PingSampler::Inst().CombatSamplerPercentage = value; }},
    {"level_up_rewards"}, {"ignore_ry_damage"}, {"cargo_thief"}, {"max_hulls"}, {"udp_mode"}, {"crafting"}, {"core_extraction"}, {"rate_game_feedback"},
    {"chat_macro_version"}, {"goldmine_hidden"}, {"goldmine_purchasable"}, {"goldmine_unpurchasable_state"}, {"enable_spend_warning"},
    {"alliance_friendly_states"}, {"new_flagship_escort_gating_rules"},
    {"max_name_char", [](int value) { ProfanityFilter::Inst().MaxNameChar = value; }},
    {"min_name_char", [](int value) { ProfanityFilter::Inst().MinNameChar = value; }},
    {"vip"}, {"vip_mark_display"}, {"vip_visibility_setting"}, {"attack_protection_warning"}, {"social_invites"}, {"friends"}, {"social_friends"},
    {"damage_type_version"}, {"enable_gallery_avatar"}, {"time_tokens"}, {"new_gating_rules"}, {"enable_triggered_offer_iam"}, {"enable_fleet_commander_pvp_xp"},
    {"deep_space_ui"}, {"min_alliance_level"}, {"total_played_tracking_threshold"}, {"should_track_first_pvp_battle"}, {"min_remote_repair_cost"},
    {"delay_pvp_combat"}, {"blitz_purchase_button_delay"}, {"attackable_escort_fleets"}, {"name_changes_enabled"},
    // clang-format on
};

GameFeatureController::Flag GameFeatureController::GetFeatureFlag(std::string_view name) {
    const auto row = std::ranges::find(FLAGS, name, &FlagRow::Name);
    return row == std::end(FLAGS) || name.empty() ? FLAG_INVALID : static_cast<Flag>(row - FLAGS);
}

void GameFeatureController::OnPropertySet(std::string_view name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    const Flag flag = GetFeatureFlag(name);
    int state = 0;
    // A value that is neither a bool nor the text of a whole number leaves the old state in place,
    // and `OnFlagChanged` isn't raised.
    const bool isWhole = value.GetKind() == Value::Kind::BOOL ? value.Read(state) : FromText(ToText(value), state);
    if (flag == FLAG_INVALID || !isWhole) return;
    // Only the missions depend on `isNew`: if "missions" goes from 0 to 1 and is sent as 1 again,
    // `DescribeAnew` runs once. `OnChange` handlers run for repeated values too, so they must bear
    // that.
    const bool isNew = std::exchange(mFlagValues[flag], state) != state;
    if (FLAGS[flag].OnChange) FLAGS[flag].OnChange(state);
    const Ref<BaseController> base = Controller();
    if (auto* missions = base && isNew && flag == FLAG_MISSIONS ? base->FindFirstObj<MissionsController>() : nullptr)
        missions->DescribeAnew();
    // The server may have released more levels of buildings, which changes the bridge's highest level.
    if (base && flag == FLAG_MODULE_VERSION)
        if (auto* outpost = base->GetMainBaseObject<OutpostController>(BaseNames::TAG_OUTPOST))
            outpost->UpdateMaxLevel();
    OnFlagChanged.Raise(flag, state);
}

}  // namespace qd
