#pragma once
#include "Lib/Engine/GameData/NamedCondition.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include <functional>

namespace qd {

// The predefined messages of the chat, grouped by what they are about. Only a message's id, its place on the map and
// its values are sent. Other players read the message in their own language.
class ChatHyperlinkContextDataParams : public ParamsBase {
    DESCRIBED(ChatHyperlinkContextDataParams, ParamsBase)
public:
    struct QueryCommandArgs {
        DESCRIBED_RECORD(QueryCommandArgs)
        FIELD(std::string, Param);
        FIELD(std::string, Value);
        DESCRIBED_END
    };
    struct QueryCommandData {  // a query to the server, whose answer provides values for the text
        DESCRIBED_RECORD(QueryCommandData)
        FIELD(std::string, Command);
        FIELD(std::vector<QueryCommandArgs>, Args);
        DESCRIBED_END
        std::string_view Arg(std::string_view name) const;  // empty when there is none
    };
    struct ChatMessageFormat {
        DESCRIBED_RECORD(ChatMessageFormat)
        FIELD(std::string, Id);   // at most three characters
        FIELD(std::string, Msg);  // with placeholders: [s0] … for its values, and "{0}" for the place on the map
        FIELD(NamedCondition, Condition);
        FIELD(bool, SendDisabled) = false;  // players can receive this message, but not send it
        FIELD(int, MacroVersion) = 0;       // the lowest version of the server that allows this message
        FIELD(QueryCommandData, QueryCommand);
        // Where the placeholders' values come from: paths in the data tree, or "ResponseData:" and the name of a value
        // in the server's answer to `QueryCommand`.
        FIELD(std::vector<std::string>, Params);
        DESCRIBED_END
    };
    struct MessageCondition {
        DESCRIBED_RECORD(MessageCondition)
        FIELD(NamedCondition, Condition);
        FIELD(std::vector<ChatMessageFormat>, Messages);
        DESCRIBED_END
    };
    struct MessageGroup {  // offers the messages of the first condition in `Data` that is true
        DESCRIBED_RECORD(MessageGroup)
        FIELD(std::string, Tag);
        FIELD(std::vector<MessageCondition>, Data);
        DESCRIBED_END
    };
    struct CombatMessageStrings {
        DESCRIBED_RECORD(CombatMessageStrings)
        FIELD(std::vector<ChatMessageFormat>, VersusIvra);  // for a battle in which one side isn't a player
        FIELD(std::vector<ChatMessageFormat>, VersusPlayer);
        DESCRIBED_END
    };
    struct CombatGroup {
        DESCRIBED_RECORD(CombatGroup)
        FIELD(CombatMessageStrings, Spectating);
        FIELD(CombatMessageStrings, Participating);
        DESCRIBED_END
    };
    struct EmptySpaceDesc {
        DESCRIBED_RECORD(EmptySpaceDesc)
        FIELD(std::vector<ChatMessageFormat>, Sector);
        FIELD(std::vector<ChatMessageFormat>, Planet);
        DESCRIBED_END
    };
    struct BattleVariations {  // "Ivra" stands for a side that isn't a player
        DESCRIBED_RECORD(BattleVariations)
        FIELD(std::vector<ChatMessageFormat>, EnemyVsEnemy);
        FIELD(std::vector<ChatMessageFormat>, PlayerVsEnemy);
        FIELD(std::vector<ChatMessageFormat>, EnemyVsPlayer);
        FIELD(std::vector<ChatMessageFormat>, EnemyVsIvra);
        FIELD(std::vector<ChatMessageFormat>, IvraVsEnemy);
        FIELD(std::vector<ChatMessageFormat>, IvraVsPlayer);
        FIELD(std::vector<ChatMessageFormat>, PlayerVsIvra);
        FIELD(std::vector<ChatMessageFormat>, PlayerVsMiningOutpost);
        FIELD(std::vector<ChatMessageFormat>, EnemyVsMiningOutpost);
        DESCRIBED_END
    };
    struct BattleModes {
        DESCRIBED_RECORD(BattleModes)
        // further messages if both players are from the same sector
        FIELD(std::vector<ChatMessageFormat>, InsectorAdditions);
        FIELD(BattleVariations, FvB);  // a fleet against a base
        FIELD(BattleVariations, FvF);
        DESCRIBED_END
    };
    FIELD(std::vector<ChatMessageFormat>, BaseObjectMessages);
    FIELD(CombatGroup, CombatMessages);  // about the battle on the screen
    FIELD(EmptySpaceDesc, EmptySpace);
    FIELD(BattleModes, BattleMessages);  // about a battle on a map
    FIELD(std::vector<MessageGroup>, Messages);
    FIELD(std::vector<ChatMessageFormat>, GenericResponses);
    DESCRIBED_END

    static constexpr std::string_view URL = "UIAssets/Chat/ChatHyperlinkContextData";
    // The message with this id, or null. If two have it, this is the first one in the order of `WalkMessageArrays`.
    const ChatMessageFormat* Find(std::string_view id) const;
    void WalkMessageArrays(const std::function<void(const std::vector<ChatMessageFormat>& list)>& visit) const;
};

}  // namespace qd
