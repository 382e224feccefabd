/*
 * Writes an activity's marks into the data tree and remembers each one, so that it can be taken
 * back later. Set finds each fleet, marks it, and then follows its loot entries to the items and
 * into mystery boxes. Every mark goes through Add, which records it in mMarks before writing it;
 * Clear replays that record in reverse sense. Marks hold their nodes weakly, so a node that has
 * gone is skipped.
 */
#include "Game/Controllers/Base/Events/Activities/ActivityTargetMarks.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

std::vector<Ref<Context>> LootEntriesOf(const Context& fleetTemplate) {
    std::vector<Ref<Context>> entries;
    for (const char* kind : {"generalLoot", "loot"}) {
        const std::string name = fleetTemplate.GetValueOrElse(kind, "");
        const Context* table = fleetTemplate.Exists(std::string(kind) + "Redirect");
        // The redirect is preferred; the table's name is looked up only without one.
        if (!table && !name.empty()) table = Context::Root().Exists("lootTables." + name);
        if (!table) continue;
        // Some tables keep their entries in an "items" list, others hold them directly.
        if (const Context* items = table->Exists("items")) table = items;
        for (const std::string_view key : table->Keys())
            if (const Ref<Context> entry = table->Exists(key)) entries.push_back(entry);
    }
    return entries;
}

void ActivityTargetMarks::Mark::Write(bool isSet) const {
    const Ref<Context> node = Of.Hold();
    const Ref<ContextStaticStringList> marks = node ? node->Get<ContextStaticStringList>(List) : nullptr;
    if (!marks) return;
    if (!isSet) marks->RemoveValue(Text);
    else if (!marks->ContainsValue(Text)) marks->SetItem("NEW", Text);
    // The number is taken from the list itself, so it stays right when a mark was already there or
    // other activities have marks too.
    node->SetItem(Count, marks->ListCount());
}

void ActivityTargetMarks::Add(Context& node, std::string_view list, std::string_view count, const std::string& text) {
    mMarks.push_back({&node, list, count, text});
    mMarks.back().Write(true);
}

void ActivityTargetMarks::AddItem(Context& item, const std::string& lookup, std::vector<const Context*>& done) {
    if (std::ranges::count(done, &item) > 0) return;  // a box may contain itself
    done.push_back(&item);
    // Only items that already have this count can carry marks; -1 stands for a missing one.
    if (item.GetValueOrElse("inZezuRoduCount", -1) != -1) Add(item, "inZezuRoduList", "inZezuRoduCount", lookup);
    const Context* contents = item.GetValueOrElse("tag", "") == "MysteryBox" ? item.Exists("contents") : nullptr;
    if (!contents) return;
    for (const std::string_view key : contents->Keys())
        if (const Ref<Context> inside = contents->Exists(key)) AddItem(*inside, lookup, done);
}

void ActivityTargetMarks::Set(const std::vector<std::string>& fleetTemplates, const std::string& activityId) {
    Clear();
    for (const std::string& name : fleetTemplates) {
        const Ref<Context> fleet = Context::Root().Exists("objects." + name);
        if (!fleet) continue;
        Add(*fleet, "ppActivityList", "ppActivityCount", activityId);
        const std::string lookup = activityId + ":" + fleet->GetValueOrElse("type", "");
        // Starts empty for each fleet, because the lookup text contains the fleet's type: an item
        // that two fleets drop is visited for both.
        std::vector<const Context*> done;
        for (const Ref<Context>& entry : LootEntriesOf(*fleet))
            if (const Ref<Context> item = entry->Exists("type")) AddItem(*item, lookup, done);
    }
}

void ActivityTargetMarks::Clear() {
    // The record is emptied first, so a second call, such as the destructor's, finds nothing to
    // do.
    for (const Mark& mark : std::exchange(mMarks, {})) mark.Write(false);
}

}  // namespace qd
