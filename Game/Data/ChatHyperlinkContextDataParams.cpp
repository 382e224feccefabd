/*
 * Finds a predefined chat message by its id, and an argument of a message's query by its name.
 * `Find` goes through the lists by way of `WalkMessageArrays`, whose fixed order therefore decides
 * which message wins when two share an id. The pointers and views returned point into these
 * parameters, so they are valid only as long as those live unchanged.
 */
#include "Game/Data/ChatHyperlinkContextDataParams.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

using ChatDataParams = ChatHyperlinkContextDataParams;
DESCRIBE_RECORD(ChatDataParams::QueryCommandArgs)
DESCRIBE_RECORD(ChatDataParams::QueryCommandData)
DESCRIBE_RECORD(ChatDataParams::ChatMessageFormat)
DESCRIBE_RECORD(ChatDataParams::MessageCondition)
DESCRIBE_RECORD(ChatDataParams::MessageGroup)
DESCRIBE_RECORD(ChatDataParams::CombatMessageStrings)
DESCRIBE_RECORD(ChatDataParams::CombatGroup)
DESCRIBE_RECORD(ChatDataParams::EmptySpaceDesc)
DESCRIBE_RECORD(ChatDataParams::BattleVariations)
DESCRIBE_RECORD(ChatDataParams::BattleModes)
DESCRIBE(ChatHyperlinkContextDataParams)

std::string_view ChatDataParams::QueryCommandData::Arg(std::string_view name) const {
    const auto found = std::ranges::find(Args, name, &QueryCommandArgs::Param);
    return found == Args.end() ? std::string_view() : found->Value;
}

const ChatDataParams::ChatMessageFormat* ChatDataParams::Find(std::string_view id) const {
    const ChatMessageFormat* found = nullptr;
    WalkMessageArrays([&](const std::vector<ChatMessageFormat>& list) {
        const auto line = std::ranges::find(list, id, &ChatMessageFormat::Id);
        // The walk can't be stopped early, so `!found` keeps a later list from replacing the first
        // hit.
        if (!found && line != list.end()) found = &*line;
    });
    return found;
}

void ChatDataParams::WalkMessageArrays(
    const std::function<void(const std::vector<ChatMessageFormat>& list)>& visit) const {
    visit(BattleMessages.InsectorAdditions);
    // Pointers to members let one list of names serve both records. A list added to
    // `BattleVariations` has to be added here too, or `Find` misses its messages.
    for (const BattleVariations* battle : {&BattleMessages.FvB, &BattleMessages.FvF})
        for (const auto& list : {&BattleVariations::EnemyVsEnemy, &BattleVariations::PlayerVsEnemy,
                 &BattleVariations::EnemyVsPlayer, &BattleVariations::EnemyVsIvra, &BattleVariations::IvraVsEnemy,
                 &BattleVariations::IvraVsPlayer, &BattleVariations::PlayerVsIvra,
                 &BattleVariations::PlayerVsMiningOutpost, &BattleVariations::EnemyVsMiningOutpost})
            visit(battle->*list);
    visit(EmptySpace.Sector);
    visit(EmptySpace.Planet);
    for (const CombatMessageStrings* battle : {&CombatMessages.Spectating, &CombatMessages.Participating}) {
        visit(battle->VersusIvra);
        visit(battle->VersusPlayer);
    }
    visit(BaseObjectMessages);
    visit(GenericResponses);
    // Conditions aren't tested here, so `Find` also returns messages whose condition is false at
    // the moment.
    for (const MessageGroup& group : Messages)
        for (const MessageCondition& condition : group.Data) visit(condition.Messages);
}

}  // namespace qd
