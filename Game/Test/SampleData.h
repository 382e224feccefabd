#pragma once
#include "Platform/Base/JsonForward.h"
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;
class SceneObject;

// Shows a template with sample data, without a running game. The data is in a file "X.sample.json" beside "X.template".
// This example creates two ships, lists both, and lets the template's root show the first one:
//
//     {"data": {"sample.ships": [{"name": "Vanguard"}, {"name": "Cinder"}]},
//      "lists": {"Ships": "/sample.ships"}, "paths": {"root": "/sample.ships.0"}}
//
// - "data" is written to the data tree. Its keys may be paths.
// - "lists" fills lists and rows of tabs. The key is the name of the list's object. The value is a list of paths in the
//   data tree, or a single path, if everything directly below it must be listed.
// - "paths" sets the path in the data tree that an object shows.
// - "player" is the id of the player.
class SampleData {
public:
    // Loads all texts and definitions from the built content. Returns an error message, or an empty text.
    [[nodiscard]] static std::string LoadDefinitions();
    // Adds the template below `parent`, with its sample data if it has any. Returns null if there is no such template.
    static SceneObject* Show(std::string_view templatePath, SceneObject& parent, std::vector<std::string>& problems);
    static void Fill(Context& context, const Json& data);
};

}  // namespace qd
