#include "Platform/Http/Address.h"
#include <algorithm>
#include <curl/curl.h>
#include <memory>

namespace qd {

std::optional<Address> Address::Parse(std::string_view text) {
    const std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), curl_url_cleanup);
    if (curl_url_set(url.get(), CURLUPART_URL, std::string(text).c_str(), CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK
        || text.find('\0') != text.npos)
        return {};
    auto part = [&](CURLUPart which) {
        char* held = nullptr;
        std::string value;
        if (curl_url_get(url.get(), which, &held, 0) == CURLUE_OK) value = held;
        curl_free(held);
        return value;
    };
    Address address{part(CURLUPART_SCHEME), part(CURLUPART_HOST), part(CURLUPART_PORT), part(CURLUPART_PATH),
        part(CURLUPART_QUERY)};
    for (std::string* name : {&address.Scheme, &address.Host})
        std::ranges::transform(
            *name, name->begin(), [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
    return address;
}

bool Address::IsThisMachine() const {
    const bool isNumber = Host.find_first_not_of("0123456789.") == Host.npos;
    return Host == "localhost" || Host == "[::1]" || (isNumber && Host.starts_with("127."));
}

std::string AddressForLog(std::string_view address) {
    const auto parsed = Address::Parse(address);
    if (!parsed) return "(no address)";
    return parsed->Scheme + "://" + parsed->Host + (parsed->Port.empty() ? "" : ":" + parsed->Port) + parsed->Path;
}

void AppendPercentEncoded(std::string& text, std::string_view value) {
    constexpr std::string_view DIGITS = "0123456789ABCDEF";
    for (const char c : value) {
        const auto byte = static_cast<unsigned char>(c);
        if ((c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z')
            || std::string_view("-._~").find(c) != std::string_view::npos)
            text += c;
        else {
            text += '%';
            text += DIGITS[byte >> 4];
            text += DIGITS[byte & 15];
        }
    }
}

}  // namespace qd
