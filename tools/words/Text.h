#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

// Functions for reading word lists. Texts are UTF-8 unless a name says otherwise.

std::string ReadFile(const std::filesystem::path& path);
std::string FromLatin1(std::string_view bytes); // ISO-8859-1

// Calls `take` with each piece between separators, empty ones included.
template <class Take>
void ForEachPart(std::string_view text, char separator, Take take)
{
    while (true) {
        const size_t end = text.find(separator);
        take(text.substr(0, end));
        if (end == std::string_view::npos) return;
        text.remove_prefix(end + 1);
    }
}

// Calls `take` with each line that isn't empty.
template <class Take>
void ForEachLine(std::string_view text, Take take)
{
    ForEachPart(text, '\n', [&](std::string_view line) {
        if (!line.empty() && line.back() == '\r') line.remove_suffix(1);
        if (!line.empty()) take(line);
    });
}

// Returns the parts of the line between spaces and tabs.
std::vector<std::string_view> Fields(std::string_view line);

// Calls `take` with each part between spaces, tabs and line ends.
template <class Take>
void ForEachField(std::string_view text, Take take)
{
    ForEachLine(text, [&](std::string_view line) {
        for (const std::string_view field : Fields(line))
            take(field);
    });
}

// Removes spaces and tabs at both ends.
std::string_view Trim(std::string_view text);
std::string ToLowerCase(std::string_view text);

// Both functions remove a character from the text, the first or the last, and return it.
char32_t TakeCharacter(std::string_view& text);
char32_t TakeLastCharacter(std::string_view& text);
