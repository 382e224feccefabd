#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"

namespace qd {

class BaseController;
class MysteryBoxContentsLinker;

// Requests of dialogs to the base server, and its answers. Main thread.
class BaseRequests {
    using Text = std::string_view;
public:
    static constexpr Text DAMAGE_RESISTANCE_PATH = "meta.damageResistance.keys";

    explicit BaseRequests(BaseController& base);
    ~BaseRequests();
    void End();                                       // call it when the base ends
    void RequestMysteryBoxInfo(Text mysteryBoxType);  // `MysteryBoxUtils::OnMysteryBoxInfo` brings the answer
    // Asks for the contents of a box whose contents the server changes while the game runs. Calls back with the box's
    // type once "contents" of the box's definition are known.
    void RequestMysteryBoxStaticContentUpdate(Text boxType, Ref<CallWith<Text>> callback);
    // Asks for those entries of the loot tables that differ from player to player.
    void RequestOwnLoot(const std::vector<std::string>& tables);
    void RequestLootTableOverrideInfo(Text tableName);  // `OnLootTableOverrideComplete` brings the answer
    // Asks for a group of resistances. Calls back once the group is in the data tree, or if it can't be had.
    void RequestDamageResistance(Text key, Ref<Call> callback);

    void ResponseOnDamageResistance(Text key, Text data);  // `data` is a text such as "laser:0.5;plasma:0.2"
    void ResponseOnDamageResistanceFailed(Text key);
private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseRequests>();
    void FinishDamageResistance(Text key);
    BaseController& mBase;
    Ref<MysteryBoxContentsLinker> mBoxContentsLinker;  // made for the first request
    // The callbacks, which may be null, with the groups that they wait for.
    std::vector<std::pair<std::string, Ref<Call>>> mWaitingForResistance;
};

}  // namespace qd
