#pragma once
#include <string>
#include <vector>

namespace qd {

// Finds mistakes in interface templates that would otherwise only show when a dialog is open, such as missing fields
// and unknown texts. `built` is the folder of built files. Each error text begins with the file and the line.
[[nodiscard]] std::vector<std::string> CheckTemplates(const std::string& sources, const std::string& built);
// Finds effects that can't show anything, that name missing files, or that start themselves again and again.
[[nodiscard]] std::vector<std::string> CheckEffects(const std::string& built);
// Finds templates and assets that name layers or pictures which don't exist.
[[nodiscard]] std::vector<std::string> CheckReferences(const std::string& built);

}  // namespace qd
