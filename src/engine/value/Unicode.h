#pragma once

#include <string>
#include <string_view>
#include <vector>

// What texts mean to people: characters, letter case and order. All texts are UTF-8.
namespace engine::unicode {

// The length by which limits count: a character beyond the first 65,536, such as most emoji, counts two.
std::size_t length(std::string_view text);

// The longest beginning of the text that is no longer than that and doesn't end inside a character.
std::string_view cut(std::string_view text, std::size_t longest);

// Without the white space of any script at both ends.
std::string_view trimmed(std::string_view text);

// What a reader takes for one character each: a letter with its accents, a flag, an emoji with its skin tone.
std::vector<std::string_view> characters(std::string_view text);

// Ready to stand in a sentence. A Hebrew or Arabic text would turn round the words beside it, so it comes between two
// invisible signs that no text element counts or draws; any other is unchanged.
std::string isolated(std::string_view text);

std::string upper(std::string_view text);
std::string lower(std::string_view text);
std::string upperFirst(std::string_view text);
// Only A to Z, and quickly: for names of files, hosts and tables.
std::string lowerAscii(std::string_view text);

// Texts that differ in letter case alone are equal in this form.
std::string fold(std::string_view text);

// Without the bytes that are no UTF-8.
std::string clean(std::string_view text);

// The order in which readers of that language ("en", "de") expect two texts: negative, 0 or positive.
int compare(std::string_view left, std::string_view right, std::string_view language);

} // namespace engine::unicode
