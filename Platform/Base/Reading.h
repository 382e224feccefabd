// What is kept during one reading of described data, and during one copying of objects.
#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Base/Object.h"
#include <map>
#include <unordered_map>
#include <vector>

namespace qd {

// Finds the objects that references in the data name. `fits` tells whether an object has the field's type. Null when
// nothing has the name.
class ReferenceFinder {
public:
    virtual ZelObject* Find(std::string_view name, bool (*fits)(const ZelObject& object)) = 0;
protected:
    ~ReferenceFinder() = default;
};
// One reading of outside data: the objects that it may name, and what didn't fit.
struct Reading {
    std::map<std::string, Ref<ZelObject>, std::less<>> Objects = {};
    std::vector<std::string> Problems = {};
    std::vector<const Json*> Places = {};  // where each problem is; null: in the data as a whole
    // Content must fit exactly. A service's answer may have more fields, spell names in other cases, leave fields out
    // with a null and send numbers as text; what it says is never repeated in a problem, as it may be secret.
    enum class Source { CONTENT, SERVICE } From = Source::CONTENT;
    ReferenceFinder* Finder = nullptr;  // if set, it finds the objects in place of `Objects`

    void Report(std::string problem, const Json* place = nullptr);
};
struct Copies : std::unordered_map<const ZelObject*, Ref<ZelObject>> {  // by original: its copy
    using unordered_map::unordered_map;
};

}  // namespace qd
