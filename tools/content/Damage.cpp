/*
 * Tries out the content check by harming files one at a time and counting the harm it does not
 * report. Each round reads a file from the original folder, writes a harmed text into the copy,
 * runs the check and puts the whole text back, so that damages never add up. One generator chooses
 * both the order of the files and the harm.
 */
#include "Damage.h"

#include <fmt/format.h>

#include <algorithm>
#include <fstream>
#include <iostream>
#include <random>

#include "TestContent.h"
#include "app/Modules.h"
#include "platform/assets/TextLines.h"

namespace fs = std::filesystem;

namespace {

struct Damage {
    std::string What, Text;
};

/// A letter of a word changes. Comments are left alone.
Damage Misspell(std::string text, std::mt19937& chance) {
    for (int tries = 0; tries < 1000; ++tries) {
        std::size_t at = chance() % text.size();
        // Without a newline before it, rfind gives npos, and adding 1 wraps to 0, the start of the
        // text. On a last line without a newline, min turns npos into the text's size.
        const std::size_t line = text.rfind('\n', at) + 1, end = std::min(text.find('\n', at), text.size());
        const std::string_view before = std::string_view(text).substr(line, at - line);
        const std::size_t comment = text.rfind("<!--", at);
        // A comment that is never closed counts as reaching to the end, because npos is greater
        // than any position.
        if (!std::isalpha(static_cast<unsigned char>(text[at])) || before.find('#') != before.npos ||
            before.find("//") != before.npos || (comment != text.npos && text.find("-->", comment) > at))
            continue;
        // A q becomes an x, since putting q there would change nothing.
        text[at] = text[at] == 'q' ? 'x' : 'q';
        return {fmt::format("line {}, misspelt: {}", 1 + std::count(text.begin(), text.begin() + long(line), '\n'),
                            text.substr(std::max(line, at - std::min<std::size_t>(at, 40)),
                                        std::min<std::size_t>(80, end - line))),
                text};
    }
    return {"nothing to misspell", text};
}

Damage Harm(const std::string& text, std::mt19937& chance) {
    // Of eight equally likely numbers, one empties the file, one cuts it and six misspell a word.
    switch (chance() % 8) {
        case 0:
            return {"empty", ""};
        case 1: {
            // Keeps between a quarter and three quarters: of 100 characters, 25 to 75.
            const std::size_t end = text.size() / 4 + chance() % (text.size() / 2 + 1);
            return {fmt::format("cut in line {}", 1 + std::count(text.begin(), text.begin() + long(end), '\n')),
                    text.substr(0, end)};
        }
        default:
            return Misspell(text, chance);
    }
}

}   // namespace

int DamageContent(int count, std::uint32_t seed) {
    const TestContent content;
    const fs::path original = platform::ContentPaths::Find().Content;
    std::vector<std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(original)) {
        if (entry.is_regular_file() && entry.path().extension() != ".md")
            files.push_back(entry.path().lexically_relative(original).generic_string());
    }
    // With a fault there from the start, the check would never come back empty and each damage
    // would seem noticed.
    if (const auto faults = app::FindContentFaults(content.Paths()); !faults.empty())
        throw std::runtime_error("The content must be whole before it can be damaged: " + faults.front());
    // A directory is listed in no fixed order, so without sorting the same seed could pick other
    // files.
    std::ranges::sort(files);
    std::mt19937 chance(seed);
    std::ranges::shuffle(files, chance);
    int unnoticed = 0;
    for (int i = 0; i < count; ++i) {
        const std::string& name = files[static_cast<std::size_t>(i) % files.size()];
        const std::string text = platform::ReadWholeFile(original / name, name);
        const Damage damage = Harm(text, chance);
        content.Write(name, damage.Text);
        if (app::FindContentFaults(content.Paths()).empty()) {
            ++unnoticed;
            std::cout << name << ": " << damage.What << std::endl;
        }
        content.Write(name, text);
    }
    std::cout << "Of " << count << " damages " << unnoticed << " went unnoticed.\n";
    return unnoticed;
}
