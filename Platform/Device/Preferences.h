#pragma once
#include <string>
#include <string_view>

namespace qd {

// A few numbers and texts by name that are kept between runs. They must not be secret. Before a file is opened, they
// are only in memory. Main thread.
class Preferences {
public:
    static void Open(const std::string& path);  // an unreadable file is renamed to "….broken"
    static void Close();                        // forgets all values; the file stays

    static bool Has(std::string_view key);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});
    static int GetInt(std::string_view key, int otherwise = 0);
    static void SetText(std::string_view key, std::string_view text);
    static void SetInt(std::string_view key, int number);
    static void Remove(std::string_view key);
    // Writes the whole file if a value has changed. A failure is also logged.
    static bool Save();
};

}  // namespace qd
