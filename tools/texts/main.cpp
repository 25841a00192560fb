#include "tools/texts/LanguageFiles.h"

#include <iostream>

int main(int count, char** arguments)
{
    if (count != 3) {
        std::cerr << "pack_texts SOURCE_FOLDER TARGET_FOLDER\n";
        return 2;
    }
    const LanguageFiles languages(arguments[1]);
    for (const auto& list : {languages.untranslated, languages.faults})
        for (const std::string& fault : list)
            std::cerr << "assets/texts/" << fault << "\n";
    if (!languages.faults.empty()) return 1;

    const std::filesystem::path target = arguments[2];
    std::filesystem::create_directories(target);
    for (const auto& [language, json] : languages.files)
        if (!(std::ofstream(target / (language + ".json")) << json).flush()) return 1;
    return 0;
}
