#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace qd {

// The parts of an absolute address: "https://host:443/path?query". Host and scheme are in small letters.
struct Address {
    std::string Scheme, Host, Port, Path, Query;
    bool IsThisMachine() const;

    static std::optional<Address> Parse(std::string_view text);
};

// The part of an address that can be logged: scheme, host and path. The rest may have secrets.
std::string AddressForLog(std::string_view address);

// Appends a name or value of a query or form, with its special characters encoded.
void AppendPercentEncoded(std::string& text, std::string_view value);

}  // namespace qd
