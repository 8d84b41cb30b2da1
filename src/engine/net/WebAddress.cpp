/*
 * Takes web addresses apart with curl's URL parser, and encodes and decodes query text. parse
 * copies the parts into plain strings, lowers the case of scheme and host, and fills in a missing
 * port or path. queryFields splits the raw query before decoding it, so an encoded "&" stays
 * inside its value.
 */
#include "engine/net/WebAddress.h"

#include "engine/value/Unicode.h"

#include <curl/curl.h>

namespace engine {

namespace {

using Url = std::unique_ptr<CURLU, decltype(&curl_url_cleanup)>;

// Nothing when the address lacks the part. The text belongs to curl, so it is copied and then
// freed.
std::optional<std::string> part(const Url &url, CURLUPart which, unsigned flags = 0) {
    char *text = nullptr;
    if (curl_url_get(url.get(), which, &text, flags) != CURLUE_OK)
        return std::nullopt;
    std::string copy(text);
    curl_free(text);
    return copy;
}

std::string decode(std::string text) {
    // Has to come before the unescaping: "a+b%2Bc" becomes "a b+c", while the other order would
    // turn the encoded plus into a space as well.
    std::replace(text.begin(), text.end(), '+', ' ');
    int length = 0;
    char *decoded = curl_easy_unescape(nullptr, text.data(), int(text.size()), &length);
    // The length comes from curl, so a decoded zero byte doesn't cut the text short. If decoding
    // fails, the result is empty.
    std::string result(decoded ? decoded : "", std::size_t(length));
    curl_free(decoded);
    return result;
}

} // namespace

std::optional<WebAddress> WebAddress::parse(const std::string &text, std::initializer_list<std::string_view> schemes) {
    const Url url(curl_url(), &curl_url_cleanup);
    // Lets schemes through that this build of curl doesn't support; the check against the caller's
    // list follows below.
    if (curl_url_set(url.get(), CURLUPART_URL, text.c_str(), CURLU_NON_SUPPORT_SCHEME | CURLU_URLENCODE) != CURLUE_OK)
        return std::nullopt;
    WebAddress address;
    address.text = part(url, CURLUPART_URL).value_or("");
    address.scheme = unicode::lowerAscii(part(url, CURLUPART_SCHEME).value_or(""));
    address.host = unicode::lowerAscii(part(url, CURLUPART_HOST).value_or(""));
    address.namesPort = part(url, CURLUPART_PORT).has_value();
    address.port =
        part(url, CURLUPART_PORT).value_or(address.scheme == "https" || address.scheme == "wss" ? "443" : "80");
    address.path = part(url, CURLUPART_PATH).value_or("/");
    address.query = part(url, CURLUPART_QUERY).value_or("");
    if (address.host.empty() || std::find(schemes.begin(), schemes.end(), address.scheme) == schemes.end())
        return std::nullopt;
    return address;
}

std::vector<HttpField> WebAddress::queryFields() const {
    std::vector<HttpField> fields;
    for (std::size_t start = 0; start < query.size();) {
        // The last pair has no "&" after it, and min turns "not found" into the end of the query.
        const std::size_t end = std::min(query.find('&', start), query.size());
        const std::string pair = query.substr(start, end - start);
        // "a=1&&b" gives a with "1" and b with an empty text, and the empty pair is skipped. Only
        // the first "=" splits, so "x=1=2" gives x with "1=2".
        const std::size_t equals = std::min(pair.find('='), pair.size());
        if (!pair.empty())
            fields.push_back({decode(pair.substr(0, equals)), decode(pair.substr(std::min(equals + 1, pair.size())))});
        start = end + 1;
    }
    return fields;
}

std::string urlEncode(std::string_view text) {
    if (text.empty())
        return {}; // curl would measure it itself
    char *encoded = curl_easy_escape(nullptr, text.data(), int(text.size()));
    std::string result(encoded ? encoded : "");
    curl_free(encoded);
    return result;
}

} // namespace engine
