#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Marks fleets as targets of an activity, and also everything that they may drop, including the contents of boxes.
// Lists and tooltips show the marks. `Set` replaces the old marks.
class ActivityTargetMarks {
public:
    ~ActivityTargetMarks() { Clear(); }
    void Set(const std::vector<std::string>& fleetTemplates, const std::string& activityId);
    void Clear();
private:
    struct Mark {
        WeakRef<Context> Of;
        std::string_view List, Count;  // the keys of the list of marks and of its length
        std::string Text;
        void Write(bool isSet) const;
    };
    void Add(Context& node, std::string_view list, std::string_view count, const std::string& text);
    void AddItem(Context& item, const std::string& lookup, std::vector<const Context*>& done);
    std::vector<Mark> mMarks;
};

// What a fleet may drop: the entries of its loot tables, one container for each table. The "type" of an entry is an
// item or another table.
std::vector<Ref<Context>> LootEntriesOf(const Context& fleetTemplate);

}  // namespace qd
