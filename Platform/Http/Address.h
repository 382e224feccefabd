#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace qd {

// The parts of an address such as "https://host:443/path?query". Scheme and host are in lower case.
struct Address {
    std::string Scheme, Host, Port, Path, Query;
    bool IsThisMachine() const;

    static std::optional<Address> Parse(std::string_view text);
};

// Returns the parts of an address that may be logged: scheme, host and path. The rest could contain secrets.
std::string AddressForLog(std::string_view address);

// Appends a name or value for an address or a form. Special characters are encoded as "%20" and the like.
void AppendPercentEncoded(std::string& text, std::string_view value);

}  // namespace qd
