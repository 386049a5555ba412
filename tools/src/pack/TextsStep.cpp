// Packs all texts that players read, as one file for each language.
#include "tools/src/authoring/PackTexts.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

void PackLanguages(Packer& packer) {
    if (packer.Files("texts", ".csv").empty()) return;
    packer.Plan({"texts", packer.AllFiles("texts", ".csv"), [contents = packer.contents](PackJob& job) {
                     std::vector<game::TableFault> faults;
                     for (const auto& [language, text] : game::PackTexts(contents, faults))
                         job.Add("Language/" + language + ".json", text, "text");
                     for (const auto& fault : faults) job.Fault(fault.file, fault.line, fault.what);
                 }});
}
REGISTER_PACK_STEP(PackLanguages)

} // namespace

} // namespace pack
