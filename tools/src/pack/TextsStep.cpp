// Packs all texts that players read, as one file for each language.
#include <regex>
#include <set>
#include <sstream>

#include "engine/reflect/Json.h"
#include "tools/src/authoring/PackTexts.h"
#include "tools/src/pack/Packer.h"

#include <nlohmann/json.hpp>

namespace pack {

namespace {

// Reports each text that a layout names and that isn't there. The game would show the layout's sample
// instead, in every language.
void CheckTextKeys(PackJob& job, const std::vector<std::string>& layoutFiles,
                   const std::string& englishTexts) {
    std::set<std::string> existingKeys;
    for (const engine::Json& entry : engine::ParseJson(englishTexts)) existingKeys.insert(entry.at("ID"));
    static const std::regex keyPattern(R"re("key"\s*:\s*"([^"]+)")re");
    for (const std::string& layoutFile : layoutFiles) {
        std::istringstream stream(job.Read(layoutFile));
        std::string line;
        for (int lineNumber = 1; std::getline(stream, line); ++lineNumber)
            for (std::sregex_iterator match(line.begin(), line.end(), keyPattern), end; match != end; ++match)
                if (!existingKeys.contains((*match)[1]))
                    job.AddFault(layoutFile, lineNumber, "no text \"" + (*match)[1].str() + "\"");
    }
}

void PackLanguages(Packer& packer) {
    if (packer.Files("texts", ".csv").empty()) return;
    const std::vector<std::string> layoutFiles = packer.Files("interface/layouts", ".json");
    std::vector<std::string> inputs = packer.AllFiles("texts", ".csv");
    inputs.insert(inputs.end(), layoutFiles.begin(), layoutFiles.end());
    packer.PlanJob({"texts", inputs, [layoutFiles, contentFolders = packer.contentFolders](PackJob& job) {
                        std::vector<game::TableFault> faults;
                        const auto textsByLanguage = game::PackTexts(contentFolders, faults);
                        for (const auto& [language, text] : textsByLanguage)
                            job.Add("Language/" + language + ".json", text, "text");
                        for (const auto& fault : faults) job.AddFault(fault.file, fault.line, fault.message);
                        if (faults.empty()) CheckTextKeys(job, layoutFiles, textsByLanguage.at("English"));
                    }});
}
REGISTER_PACK_STEP(PackLanguages)

} // namespace

} // namespace pack
