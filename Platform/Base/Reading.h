// Data for reading described fields from JSON, and for copying objects.
#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Base/Object.h"
#include <map>
#include <unordered_map>
#include <vector>

namespace qd {

// Finds the objects to which references in the data refer by name. `fits` tells whether an object has the field's type.
// Returns null if no object has the name.
class ReferenceFinder {
public:
    virtual ZelObject* Find(std::string_view name, bool (*fits)(const ZelObject& object)) = 0;
protected:
    ~ReferenceFinder() = default;
};
// The state of one reading of data: the objects to which it can refer, and the problems that were found.
struct Reading {
    std::map<std::string, Ref<ZelObject>, std::less<>> Objects = {};
    std::vector<std::string> Problems = {};
    std::vector<const Json*> Places = {};  // where each problem is; null: in the data as a whole
    // Content must fit exactly. The answer of a service can have more fields, spell names in other letter case, have
    // null for missing fields, and send numbers as text. Problems never quote it, as it may have secrets.
    enum class Source { CONTENT, SERVICE } From = Source::CONTENT;
    ReferenceFinder* Finder = nullptr;  // if set, it is used in place of `Objects`

    void Report(std::string problem, const Json* place = nullptr);
};
struct Copies : std::unordered_map<const ZelObject*, Ref<ZelObject>> {  // maps each original to its copy
    using unordered_map::unordered_map;
};

}  // namespace qd
