/*
 * Splits a submitted form into fields and decodes JSON texts within limits. JSON and single-line
 * forms are counted before they are parsed, so that an oversized one costs one pass over its
 * characters. A multipart body is cut at its boundary marks here, while any other body is read as
 * if it were the query of an address.
 */
#include "gameserver/protocol/Form.h"

#include "engine/net/WebAddress.h"
#include "engine/value/Json.h"
#include "gameserver/Limits.h"

#include <algorithm>
#include <string>

namespace gameserver {

namespace {

constexpr std::size_t longestBoundary = 70; // as the standard has it

// What stands between two marks; nothing when one of them is missing.
std::string_view between(std::string_view text, std::string_view before, std::string_view after) {
    // A missing closing mark leaves everything up to the end, because substr takes npos as no
    // limit. A boundary that ends the content type is found this way.
    const std::size_t begin = text.find(before);
    if (begin == text.npos)
        return {};
    text.remove_prefix(begin + before.size());
    return text.substr(0, text.find(after));
}

// Near enough, and far cheaper than making them.
std::size_t countValues(std::string_view json) {
    std::size_t count = 0;
    bool isInText = false;
    // Skipping the character after a backslash keeps an escaped quote from ending the text.
    // {"a":[1,2]} counts as 3: two openings and one comma.
    for (std::size_t i = 0; i < json.size(); ++i)
        if (json[i] == '\\')
            ++i;
        else if (json[i] == '"')
            isInText = !isInText;
        else if (!isInText && (json[i] == ',' || json[i] == '[' || json[i] == '{'))
            ++count;
    return count;
}

} // namespace

engine::Value readJson(std::string_view text) {
    return countValues(text) <= limits::valuesOfJson ? engine::json::decode(text) : engine::Value();
}

std::vector<engine::HttpField> readForm(std::string_view contentType, std::string_view body) {
    const std::string_view boundary = between(contentType, "boundary=", ";");
    if (!contentType.starts_with("multipart/form-data") || boundary.empty()) {
        // As many separators as the limit already mean one field too many.
        if (std::size_t(std::ranges::count(body, '&')) >= limits::fieldsOfForm)
            return {};
        engine::WebAddress form;
        form.query = body;
        return form.queryFields();
    }
    if (boundary.size() > longestBoundary)
        return {};
    const std::string separator = "--" + std::string(boundary);
    constexpr std::string_view endOfHead = "\r\n\r\n", endOfPart = "\r\n";
    std::vector<engine::HttpField> fields;
    // The mark that ends one part also begins the next. Nothing follows the last mark, which ends
    // the loop; a part cut off before its mark is dropped, and the fields before it stay.
    for (std::size_t begin = body.find(separator); begin != body.npos;) {
        begin += separator.size();
        const std::size_t end = body.find(separator, begin);
        const std::string_view part = body.substr(begin, end - begin);
        const std::size_t content = part.find(endOfHead);
        if (end == body.npos || content == part.npos)
            break;
        if (fields.size() == limits::fieldsOfForm)
            return {};
        const std::string_view head = part.substr(0, content);
        std::string_view text = part.substr(content + endOfHead.size());
        // The line break before a mark belongs to the mark, not to the content.
        text.remove_suffix(std::min(endOfPart.size(), text.size()));
        fields.push_back(
            {std::string(between(head, "; name=\"", "\"")), std::string(text), head.find("; filename=") != head.npos});
        begin = end;
    }
    return fields;
}

} // namespace gameserver
