#pragma once

#include "engine/net/HttpMessage.h"

#include <optional>
#include <string>

namespace engine {

// An address such as "https://host:443/path?query", taken apart.
struct WebAddress {
    std::string text;   // the whole, with spaces and foreign letters encoded
    std::string scheme; // in lower case
    std::string host;   // in lower case; an IPv6 address stands in brackets
    std::string port;   // the scheme's own when the address names none
    bool namesPort = false;
    std::string path = "/";
    std::string query;

    // Nothing when the text is no address with one of these schemes and a host.
    static std::optional<WebAddress> parse(const std::string &text, std::initializer_list<std::string_view> schemes);

    // How Network knows a host of this process.
    std::string hostName() const { return namesPort ? host + ":" + port : host; }
    // What to look up, and to find in the server's certificate.
    std::string machine() const { return host.starts_with('[') ? host.substr(1, host.size() - 2) : host; }
    std::vector<HttpField> queryFields() const;
};

// Encodes a text for a query or form.
std::string urlEncode(std::string_view text);

} // namespace engine
