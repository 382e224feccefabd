#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Marks fleets as targets of an activity, and all that they may drop, what is in boxes too. Lists and tooltips show
// the marks. It takes back exactly those that it has set, whatever has become of the fleets and prizes meanwhile.
class ActivityMarks {
public:
    ~ActivityMarks() { Clear(); }
    void Set(
        // Takes back the old marks first.
        const std::vector<std::string>& fleetTemplates, const std::string& activityId);
    void Clear();
private:
    struct Mark {
        WeakRef<Context> Of;
        std::string_view List, Count;  // the keys of the marks' list and of their number
        std::string Text;
        void Write(bool isSet) const;
    };
    void Add(Context& node, std::string_view list, std::string_view count, const std::string& text);
    void AddItem(Context& item, const std::string& lookup, std::vector<const Context*>& done);
    std::vector<Mark> mMarks;
};

// The loot tables of a fleet, each as the containers of its entries: their "type" is an item, or another table.
std::vector<Ref<Context>> LootEntriesOf(const Context& fleetTemplate);

}  // namespace qd
