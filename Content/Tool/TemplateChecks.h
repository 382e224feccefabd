#pragma once
#include <string>
#include <vector>

namespace qd {

// Mistakes in templates that nobody would see before the dialog is open: fields, handlers and templates that aren't
// there, keys of unknown texts, folders that paths leave out. `built` is the built set. Each begins with the file and
// its line.
[[nodiscard]] std::vector<std::string> CheckTemplates(const std::string& sources, const std::string& built);
// Effects that can't show anything, name what isn't there, or make themselves without end.
[[nodiscard]] std::vector<std::string> CheckEffects(const std::string& built);
// Layers and pictures that nobody has, in the records of a built set.
[[nodiscard]] std::vector<std::string> CheckNames(const std::string& built);

}  // namespace qd
