#pragma once
#include <string>
#include <vector>

namespace qd {

// Finds mistakes in templates that would otherwise show only when the dialog is open: missing fields, handlers and
// templates, keys of unknown texts, and paths without their folder. `built` is the built set. Each mistake begins with
// the file and its line.
[[nodiscard]] std::vector<std::string> CheckTemplates(const std::string& sources, const std::string& built);
// Finds effects that can't show anything, name what doesn't exist, or start themselves without end.
[[nodiscard]] std::vector<std::string> CheckEffects(const std::string& built);
// Finds records of a built set that name layers or pictures which don't exist.
[[nodiscard]] std::vector<std::string> CheckNames(const std::string& built);

}  // namespace qd
