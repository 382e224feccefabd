#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MysteryBoxContentsLinker.h"
#include <fmt/format.h>

namespace qd {

BaseRequests::BaseRequests(BaseController& base) : mBase(base) {}

BaseRequests::~BaseRequests() = default;

void BaseRequests::End() {
    if (mBoxContentsLinker) mBoxContentsLinker->Dispose();
}

void BaseRequests::RequestMysteryBoxInfo(Text mysteryBoxType) {
    if (Context::Root().Exists("objects." + std::string(mysteryBoxType)))
        return mBase.BaseComms()->GetMysteryBoxData(mysteryBoxType);
    log.Error("Invalid mystery box type: ", mysteryBoxType);
    log.Remote("ERROR.BaseController.RequestMysteryBoxInfo", "Invalid mystery box type");
}

void BaseRequests::RequestMysteryBoxStaticContentUpdate(Text boxType, Ref<CallWith<Text>> callback) {
    if (mBase.IsDisposed()) return;
    if (!mBoxContentsLinker) mBoxContentsLinker = New<MysteryBoxContentsLinker>(mBase);
    mBoxContentsLinker->RequestUpdateBoxContents(boxType, std::move(callback));
}

void BaseRequests::RequestOwnLoot(const std::vector<std::string>& tables) {
    constexpr std::string_view IS_OWN = "isForLootTableOverride";
    for (const std::string& name : tables) {
        const Context* table = Context::Root().Exists("lootTables." + name);
        if (!table) continue;
        if (table->GetValueOrElse(IS_OWN, 0) == 1) {
            RequestLootTableOverrideInfo(name);
            continue;
        }
        for (const std::string_view part : table->Keys())
            if (table->GetValueOrElse(fmt::format("{}.type.{}", part, IS_OWN), 0) == 1)
                RequestLootTableOverrideInfo(part);
    }
}

void BaseRequests::RequestLootTableOverrideInfo(Text tableName) {
    if (Context::Root().Exists("lootTables." + std::string(tableName)))
        return mBase.BaseComms()->GetLootTableOverrideData(tableName);
    log.Error("Invalid loot table name: ", tableName);
    log.Remote("ERROR.BaseController.RequestLootTableOverrideInfo", "Invalid loot table name");
}

static std::string ResistancePath(std::string_view key) {
    return fmt::format("{}.{}", BaseRequests::DAMAGE_RESISTANCE_PATH, key);
}

void BaseRequests::RequestDamageResistance(Text key, Ref<Call> callback) {
    const Ref<BaseGatewayConnection> comms = mBase.BaseComms();
    if (!comms || Context::Root().Exists(ResistancePath(key))) {
        if (callback) callback->Process();
        return;
    }
    const bool isOnItsWay = std::ranges::any_of(
        mWaitingForResistance, [&](const auto& one) { return one.first == key; });
    mWaitingForResistance.emplace_back(key, std::move(callback));
    if (!isOnItsWay) comms->RequestDamageResistance(key);
}

void BaseRequests::ResponseOnDamageResistance(Text key, Text data) {
    log.Info("Received Damage Resistance with key ", key, " and data: ", data);
    const Ref<Context> group = Context::Root().Get(ResistancePath(key));
    int place = 0;  // the entry's position in the list; entries that are skipped below count, too
    for (const Text entry : Split(data, ';')) {
        const size_t colon = entry.find(':');
        const std::string at = ToText(place++);
        float resistance = 0;
        if (colon == entry.npos || !FromText(entry.substr(colon + 1), resistance) || resistance <= 0 || resistance > 1)
            continue;
        group->SetItem(at + ".dmgType", ">!/damageTypes." + std::string(entry.substr(0, colon)));
        group->SetItem(at + ".res", entry.substr(colon + 1));
    }
    FinishDamageResistance(key);
}

void BaseRequests::ResponseOnDamageResistanceFailed(Text key) {
    log.Error("Failed to get context for damage resistance group: ", key);
    FinishDamageResistance(key);
}

void BaseRequests::FinishDamageResistance(Text key) {
    std::vector<Ref<Call>> calls;
    std::erase_if(mWaitingForResistance,
        [&](const auto& one) { return one.first == key && (calls.push_back(one.second), true); });
    for (const auto& call : calls)
        if (call) call->Process();
}

}  // namespace qd
