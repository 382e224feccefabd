#pragma once
#include <string>
#include <string_view>

namespace qd {

// Stores numbers and texts between runs of the program. They must not be secret. Until `Open` is called, they are only
// kept in memory. Main thread only.
class Preferences {
public:
    static void Open(const std::string& path);  // a file that can't be read is renamed to "….broken"
    static void Close();                        // forgets all values, but keeps the file

    static bool Has(std::string_view key);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});
    static int GetInt(std::string_view key, int otherwise = 0);
    static void SetText(std::string_view key, std::string_view text);
    static void SetInt(std::string_view key, int number);
    static void Remove(std::string_view key);
    // Writes the file if a value has changed. Returns false and logs the reason if that fails.
    static bool Save();
};

}  // namespace qd
