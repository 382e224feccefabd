#pragma once
#include <map>
#include <string>
#include <string_view>

namespace qd {

// What localised labels show: the texts that come with the client, for the time before any content was loaded, then
// those of the data tree. Main thread.
class BootTexts {
public:
    static void Load(std::string_view language);    // "de_DE"; English for one that there is no file of
    static std::string Find(std::string_view key);  // the key itself when there is no such text
private:
    inline static std::map<std::string, std::string, std::less<>> sTexts;
};

}  // namespace qd
