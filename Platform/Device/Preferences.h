#pragma once
#include <string>
#include <string_view>

namespace qd {

// A few values that stay between runs, numbers and texts by name. Nothing secret. Until a file is opened they live in
// memory only. Main thread.
class Preferences {
public:
    static void Open(const std::string& path);  // an unreadable file is put aside as "….broken"
    static void Close();                        // forgets all values; the file stays

    static bool Has(std::string_view key);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});
    static int GetInt(std::string_view key, int otherwise = 0);
    static void SetText(std::string_view key, std::string_view text);
    static void SetInt(std::string_view key, int number);
    static void Remove(std::string_view key);
    // Writes the file whole when something changed; a failure is logged too.
    static bool Save();
};

}  // namespace qd
