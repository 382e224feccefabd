#pragma once
#include "Game/Data/DefinitionLists.h"
#include "Game/Data/StatsOverflowData.h"
#include "Lib/Core/Logger.h"

namespace qd {

// The definitions of the game: ships, modules, items, rules. They stand in the data tree, most under "objects"; this object
// reads and writes them as one pack and keeps what else a pack holds. Main thread.
class GameState : public ZelObject {
public:
    static constexpr Logger log = Log::GetLoggerForClass<GameState>();

    // The whole store as a pack, in both directions. Reading replaces the root of the data tree, or, when the serializer has
    // failed, nothing. Do it before anything else is written to the tree.
    void Serialize(Serializer& serializer);
    // Reads a pack that lay beside the text `schemas`: the `Schema::HashOfAll` of the program that wrote it.
    [[nodiscard]] bool ReadPack(std::string_view pack, std::string_view schemas);
    void Reset();                                       // as if nothing had ever been read

    const DefinitionLists& Lists() const { return mLists; }
    DefinitionLists& Lists() { return mLists; }
    const StatsOverflowData& StatOverflowPopupData() const { return mStatsOverflowData; }

    static bool IsHullCategory(std::string_view text);
    static bool IsHullRole(std::string_view text);
    static bool IsHUllFaction(std::string_view text);

private:
    DefinitionLists mLists;
    StatsOverflowData mStatsOverflowData;
};

}  // namespace qd
