// What is needed to read the fields of objects from JSON, and to copy objects.
#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Base/Object.h"
#include <map>
#include <unordered_map>
#include <vector>

namespace qd {

// JSON data can refer to objects by name. This finds such an object, or returns null. `fits` tells whether an object
// has the right type for the field.
class ReferenceFinder {
public:
    virtual ZelObject* Find(std::string_view name, bool (*fits)(const ZelObject& object)) = 0;
protected:
    ~ReferenceFinder() = default;
};
// Collects what belongs to one reading of JSON data: the objects to which the data can refer, and the problems found so
// far.
struct Reading {
    std::map<std::string, Ref<ZelObject>, std::less<>> Objects = {};
    std::vector<std::string> Problems = {};
    // for each problem the JSON value that is wrong, or null if it concerns the data as a whole
    std::vector<const Json*> Places = {};
    // The game's own content must match the fields exactly. The answer of a service may have more fields, other letter
    // case in names, null for missing fields, and numbers as text. Its values may be secret, so error messages don't
    // contain them.
    enum class Source { CONTENT, SERVICE } From = Source::CONTENT;
    ReferenceFinder* Finder = nullptr;  // if set, it is used in place of `Objects`

    void Report(std::string problem, const Json* place = nullptr);
};
struct Copies : std::unordered_map<const ZelObject*, Ref<ZelObject>> {  // from each original to its copy
    using unordered_map::unordered_map;
};

}  // namespace qd
