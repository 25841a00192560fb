/*
 * Joins the texts of a source folder in memory, prints every message about them, and writes one
 * JSON file per language.
 */
#include "tools/texts/LanguageFiles.h"

#include <iostream>

int main(int count, char** arguments)
{
    if (count != 3) {
        std::cerr << "usage: pack_texts SOURCE_FOLDER TARGET_FOLDER\n";
        return 2;
    }
    const LanguageFiles languages(arguments[1]);
    for (const auto& list : {languages.untranslated, languages.faults})
        for (const std::string& fault : list)
            std::cerr << "assets/texts/" << fault << "\n";
    // Returns before the target folder is touched, so the files of an earlier run stay as they
    // were.
    if (!languages.faults.empty()) return 1;

    const std::filesystem::path target = arguments[2];
    std::filesystem::create_directories(target);
    // Without `flush`, a full disk could go unnoticed, as the text may still be buffered when the
    // stream is tested. A file that can't be opened fails the same test.
    for (const auto& [language, json] : languages.files)
        if (const auto file = target / (language + ".json"); !(std::ofstream(file) << json).flush()) {
            std::cerr << "pack_texts: can't write " << file.string() << "\n";
            return 1;
        }
    return 0;
}
