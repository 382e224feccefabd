#pragma once
#include <map>
#include <string>
#include <string_view>

namespace qd {

// Finds the texts of localised labels. It looks first among the texts that come with the client, as these are needed
// before any content is loaded, then in the data tree. Main thread.
class BootTexts {
public:
    static void Load(std::string_view language);    // such as "de_DE"; English if there is no file for the language
    static std::string Find(std::string_view key);  // returns the key itself if there is no such text
private:
    inline static std::map<std::string, std::string, std::less<>> sTexts;
};

}  // namespace qd
