#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Value.h"
#include <map>

namespace qd {

// What the social service tells of one player.
class IPlayerGameInfo : public ZelObject {
public:
    virtual void Load(std::string_view id, Ref<ValueMap> data) = 0;  // null when the service sent no fields
    virtual const ValueMap* Data() const = 0;                        // the same, or null
    virtual void WriteToContext(Context& context) const = 0;
};

// The answer to one question about players; it may come in several parts.
class IGameInfoResponse : public ZelObject {
public:
    std::string QueryId, OriginalQuery;
    std::string InvalidIds;  // players that the service doesn't know: "1,2,"
    bool LastPart = false;   // whether all is there

    // A part: the question's id, "true" for the last one, the invalid ids, and each player's fields as JSON.
    void Load(std::span<const std::string_view> tokens);
    std::vector<std::string> PlayerIds() const;

    // False for a player who isn't in it.
    [[nodiscard]] bool WriteToContext(std::string_view playerId, Context& context) const;
    void WriteAllToContext(Context& context) const;  // each below the player's id
    void WriteAllToContextList(Context& list) const;
    Value GetFieldForPlayer(std::string_view playerId, std::string_view fieldName, Value defaultValue) const;
    const ValueMap* GetPlayerData(std::string_view playerId) const;
    IPlayerGameInfo* GetPlayerInfo(std::string_view playerId) const;
protected:
    virtual Ref<IPlayerGameInfo> NewRecord() const = 0;
private:
    std::map<std::string, Ref<IPlayerGameInfo>, std::less<>> mData;
};

// Keeps a `T` for each player.
template <std::derived_from<IPlayerGameInfo> T> class GameInfoResponse final : public IGameInfoResponse {
    Ref<IPlayerGameInfo> NewRecord() const override { return New<T>(); }
};

}  // namespace qd
