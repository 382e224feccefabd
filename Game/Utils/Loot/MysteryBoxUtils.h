#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Event.h"

namespace qd {

struct MysteryBoxItemData {
    std::string ItemType;
    std::string ContextPath;  // "objects.A"
    int Min = 0, Max = 0;     // how many
    int RollGroup = 0;        // one item of each group is drawn
};

// What may be in a mystery box.
struct MysteryBoxData {
    std::string Name;
    std::string TopItem;  // the first item that the server names
    std::vector<MysteryBoxItemData> AlwaysItems, RandomItems;
    bool IsValid() const { return !TopItem.empty(); }
    void WriteTopItemContext(Context& context) const;  // "topItem" and "topItemGenericName"
};

namespace MysteryBoxUtils {
// The server's answer: "v,-1,my,BOX,1,items,items". Items without a definition here are left out. Not valid when none
// is left.
MysteryBoxData ToMysteryBoxData(std::span<const std::string_view> tokens);
// the answer to `BaseGatewayConnection::GetMysteryBoxData`
inline Event<const MysteryBoxData&> OnMysteryBoxInfo;
inline Event<std::string_view> OnMysteryBoxUnknown;  // comes instead when the server can't say what is in that box
}  // namespace MysteryBoxUtils

}  // namespace qd
