// What one reading of described data and one copy of objects keep.
#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Base/Object.h"
#include <map>
#include <unordered_map>
#include <vector>

namespace qd {

// Finds what references in the data name; `fits` tells the field's type. Null when nothing bears the name.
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
    std::vector<const Json*> Places = {};  // of each problem, null for the whole data
    // Content must fit exactly. A service's answer may have more fields, spell names in other cases, leave fields out
    // with a null and send numbers as text; what it says is never repeated in a problem, as it may be secret.
    enum class Source { CONTENT, SERVICE } From = Source::CONTENT;
    ReferenceFinder* Finder = nullptr;  // instead of `Objects`

    void Report(std::string problem, const Json* place = nullptr);
};
struct Copies : std::unordered_map<const ZelObject*, Ref<ZelObject>> {  // the copy of each object that is copied
    using unordered_map::unordered_map;
};

}  // namespace qd
