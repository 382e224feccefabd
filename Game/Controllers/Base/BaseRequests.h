#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"

namespace qd {

class BaseController;
class MysteryBoxContentsLinker;

// What dialogs ask the base server for, and what it answers. Main thread.
class BaseRequests {
    using Text = std::string_view;
public:
    static constexpr Text DAMAGE_RESISTANCE_PATH = "meta.damageResistance.keys";

    explicit BaseRequests(BaseController& base);
    ~BaseRequests();
    void End();                                       // with the base
    void RequestMysteryBoxInfo(Text mysteryBoxType);  // then comes `MysteryBoxUtils::OnMysteryBoxInfo`
    // Of a box that is packed anew while the game runs: calls with its type once "contents" of its definition are
    // known.
    void RequestMysteryBoxStaticContentUpdate(Text boxType, Ref<CallWith<Text>> callback);
    void RequestOwnLoot(const std::vector<std::string>& tables);  // what in them is different for each player
    void RequestLootTableOverrideInfo(Text tableName);            // then `OnLootTableOverrideComplete`
    // Calls back once the group is in the data tree, or can't be had.
    void RequestDamageResistance(Text key, Ref<Call> callback);

    void ResponseOnDamageResistance(Text key, Text data);  // "laser:0.5;plasma:0.2"
    void ResponseOnDamageResistanceFailed(Text key);
private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseRequests>();
    void FinishDamageResistance(Text key);
    BaseController& mBase;
    Ref<MysteryBoxContentsLinker> mBoxContentsLinker;                      // from the first request on
    std::vector<std::pair<std::string, Ref<Call>>> mWaitingForResistance;  // by group; the call may be missing
};

}  // namespace qd
