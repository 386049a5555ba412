#include "engine/render/shaders/ShaderFiles.h"

#include <map>
#include <stdexcept>

#include "engine/base/Files.h"

namespace engine {

std::map<std::string, std::string, std::less<>>& ShaderTexts(); // by name; made by CMake from the files

namespace {
int edition = 1;
}

std::string ShaderFiles::Include(std::string_view text) {
    constexpr std::string_view kInclude = "#include \"";
    std::string whole;
    for (size_t at = text.find(kInclude); at != std::string_view::npos; at = text.find(kInclude)) {
        whole += text.substr(0, at);
        text.remove_prefix(at + kInclude.size());
        const size_t end = text.find('"');
        const auto file = ShaderTexts().find(text.substr(0, end));
        if (file == ShaderTexts().end())
            throw std::logic_error("no shader file " + std::string(text.substr(0, end)));
        whole += Include(file->second);
        text.remove_prefix(end + 1);
    }
    return whole += text;
}

void ShaderFiles::Refresh(const std::string& folder) {
    for (auto& [name, text] : ShaderTexts())
        if (std::optional<std::string> now = ReadFile(folder + "/" + name); now && *now != text) {
            text = std::move(*now);
            ++edition;
        }
}

int ShaderFiles::Edition() {
    return edition;
}

} // namespace engine
