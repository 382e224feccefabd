#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"

namespace qd {

class BaseController;
class MysteryBoxContentsLinker;

// Sends requests of dialogs to the base server, and takes its answers. Main thread.
class BaseRequests {
    using Text = std::string_view;
public:
    static constexpr Text DAMAGE_RESISTANCE_PATH = "meta.damageResistance.keys";

    explicit BaseRequests(BaseController& base);
    ~BaseRequests();
    void End();
    void RequestMysteryBoxInfo(Text mysteryBoxType);  // `MysteryBoxUtils::OnMysteryBoxInfo` is raised with the answer
    // Asks for the contents of a box type. The server may change the contents of some boxes at any time. `callback`
    // gets the box type once its definition has the present contents.
    void RequestMysteryBoxStaticContentUpdate(Text boxType, Ref<CallWith<Text>> callback);
    // Some entries of a loot table can be different for each player. Asks for the player's own entries in these tables.
    void RequestOwnLoot(const std::vector<std::string>& tables);
    void RequestLootTableOverrideInfo(Text tableName);  // `OnLootTableOverrideComplete` is raised with the answer
    // Loads a group of resistances into the data tree: how much of each kind of damage is stopped. `callback` is also
    // called if the group can't be loaded.
    void RequestDamageResistance(Text key, Ref<Call> callback);

    void ResponseOnDamageResistance(Text key, Text data);  // `data` is a list such as "laser:0.5;plasma:0.2"
    void ResponseOnDamageResistanceFailed(Text key);
private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseRequests>();
    void FinishDamageResistance(Text key);
    BaseController& mBase;
    Ref<MysteryBoxContentsLinker> mBoxContentsLinker;
    // The keys of the requested groups, each with the callback of its request. Callbacks may be null.
    std::vector<std::pair<std::string, Ref<Call>>> mWaitingForResistance;
};

}  // namespace qd
