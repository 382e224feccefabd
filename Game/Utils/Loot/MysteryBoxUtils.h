#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Event.h"

namespace qd {

struct MysteryBoxItemData {
    std::string ItemType;
    std::string ContextPath;  // the path of the item's definition, such as "objects.A"
    int Min = 0, Max = 0;
    int RollGroup = 0;  // the box gives one item of each group
};

struct MysteryBoxData {
    std::string Name;
    std::string TopItem;  // the first item in the server's list
    std::vector<MysteryBoxItemData> AlwaysItems, RandomItems;
    bool IsValid() const { return !TopItem.empty(); }
    void WriteTopItemContext(Context& context) const;  // writes links and texts about `TopItem`, which dialogs show
};

namespace MysteryBoxUtils {
// Reads the server's answer about a box. Items without a definition in this client are left out. If no item is left,
// the result isn't valid.
MysteryBoxData ToMysteryBoxData(std::span<const std::string_view> tokens);
// The answer to `BaseGatewayConnection::GetMysteryBoxData`.
inline Event<const MysteryBoxData&> OnMysteryBoxInfo;
// raised in place of `OnMysteryBoxInfo` if the server doesn't know the contents of the box
inline Event<std::string_view> OnMysteryBoxUnknown;
}  // namespace MysteryBoxUtils

}  // namespace qd
