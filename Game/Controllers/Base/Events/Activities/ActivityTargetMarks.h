#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Marks fleets, and everything that they may drop, as targets of an activity. That includes the contents of boxes.
// Lists and tooltips show the marks. `Clear` removes exactly the marks that `Set` has made, even if the fleets and
// prizes have changed meanwhile.
class ActivityTargetMarks {
public:
    ~ActivityTargetMarks() { Clear(); }
    void Set(
        // Removes the old marks first.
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

// The entries of a fleet's loot tables, one container for each table. The "type" of an entry is an item, or another
// table.
std::vector<Ref<Context>> LootEntriesOf(const Context& fleetTemplate);

}  // namespace qd
