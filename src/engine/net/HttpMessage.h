#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// One named value of a form or query.
struct HttpField {
    std::string name;
    std::string content;
    bool isFile = false; // bytes instead of text
};

// What a web server gets to see of a request.
struct HttpMessage {
    std::string method;            // "GET" or "POST"
    std::string host;              // in lower case, with the port only when the address names one
    std::string path;              // begins with "/" and ends before the query
    std::vector<HttpField> fields; // of the query and of the form, in their order
    std::vector<std::pair<std::string, std::string>> headers;

    // Empty when there is none.
    std::string_view field(std::string_view name) const;
    std::string_view header(std::string_view name) const; // whatever its letter case
};

// What a web server inside this process answers.
struct HttpAnswer {
    int status = 200; // 0 breaks the connection
    std::string content;
    float delay = 0.1f; // seconds from the sending, as a network has them; infinity never answers
};

} // namespace engine
