#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace qd {

// An absolute address, taken apart: "https://host:443/path?query". Host and scheme are in small letters.
struct Address {
    std::string Scheme, Host, Port, Path, Query;
    bool IsThisMachine() const;

    static std::optional<Address> Parse(std::string_view text);
};

// What a log may show of an address: scheme, host and path. The rest may hold secrets.
std::string AddressForLog(std::string_view address);

// Adds a name or value of a query or form, with its special signs encoded.
void AppendPercentEncoded(std::string& text, std::string_view value);

}  // namespace qd
