#pragma once

namespace qd {

// What the context menu offers for a building, a fleet or a place. Content and scripts know these by name.
enum class ContextButton {
    Info, Research, Construct, Build, Manage, Instant, Cancel, Manage_Fleet, Repair, Repair_All, Bank_All, Dispose, Move, Attack, Escort,
    Disband_Escort, Leave_Planet, Guard, Recall, Enter, View_Blueprints, Repair_Fleet, Launch, Manage_Docked_Fleet, View, Collect, Upgrade,
    View_Planet, View_Sector, Dispose_Bookmark, Add_Bookmark, Alliance, Join, Warp, Alliance_Help, Bank, Dock, Undock, Store, Go_To_Bookmark,
    Craft, GeneralStore, Bank_Ore, Bank_Helium3, Research_Ship, Research_Tech, Research_Weapon, Player_Info, Share_Cargo, Steal_Cargo, Tag,
    Jump, Add_Bookmark2, Monitor, Alliance2, MoveFleet, Manage_Fleet_Commander, Recall_Wait_Repair, Research_Base_Officer
};

}  // namespace qd
