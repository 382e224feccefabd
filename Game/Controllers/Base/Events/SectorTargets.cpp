/*
 * Writes or removes an activity's mark on fleets and on the items they drop. `Mark` takes each
 * fleet that is defined, marks it, then passes its loot to `MarkItem`, which goes down into boxes.
 * `MarkNode` changes the list and its count together.
 */
#include "Game/Controllers/Base/Events/SectorTargets.h"
#include "Lib/Engine/GameData/ContextList.h"
#include <set>

namespace qd::SectorTargets {

// The list and how many are in it.
static void MarkNode(
    Context& node, std::string_view list, std::string_view count, const std::string& mark, bool isMarked) {
    const Ref<ContextStaticStringList> marks = node.Get<ContextStaticStringList>(list);
    if (!marks) return;  // something else is there
    if (!isMarked) marks->RemoveValue(mark);
    else if (!marks->ContainsValue(mark)) marks->SetItem("NEW", mark);
    // Counted from the list itself, so marking twice or removing a mark that isn't there leaves
    // the count right.
    node.SetItem(count, marks->ListCount());
}

static void MarkItem(Context& item, const std::string& lookup, bool isMarked, std::set<const Context*>& done) {
    if (!done.insert(&item).second) return;  // a box may hold itself
    // Only items that already have this count take a mark. A box without it is still opened for
    // its contents.
    if (item.GetValueOrElse("inZezuRoduCount", -1) != -1)
        MarkNode(item, "inZezuRoduList", "inZezuRoduCount", lookup, isMarked);
    const Context* contents = item.GetValueOrElse("tag", "") == "MysteryBox" ? item.Exists("contents") : nullptr;
    if (!contents) return;
    for (const std::string_view key : contents->Keys())
        if (const Ref<Context> inside = contents->Exists(key)) MarkItem(*inside, lookup, isMarked, done);
}

void Mark(const std::vector<std::string>& fleetTemplates, const std::string& activityId, bool isMarked) {
    for (const std::string& name : fleetTemplates) {
        // Fleets that aren't defined yet are skipped, so they get marks only from a later call.
        const Ref<Context> fleet = Context::Root().Exists("objects." + name);
        if (!fleet) continue;
        MarkNode(*fleet, "ppActivityList", "ppActivityCount", activityId, isMarked);
        const Context* loot = fleet->Exists("generalLootRedirect");
        if (!loot) continue;
        // A new set for each fleet, because the mark contains the fleet's type: activity "war-7"
        // and type "3" give "war-7:3". With a shared set, an item that two fleets drop would miss
        // the second mark.
        std::set<const Context*> done;
        const std::string lookup = activityId + ":" + fleet->GetValueOrElse("type", "");
        for (const std::string_view key : loot->Keys())
            if (const Ref<Context> item = loot->Exists(std::string(key) + ".type"))
                MarkItem(*item, lookup, isMarked, done);
    }
}

}  // namespace qd::SectorTargets
