// Packs the fonts, reduced to the characters that the game's texts and the players' names need: 1 MB instead
// of 20.

#include <iconv.h>

#include <set>
#include <sstream>

#include "engine/base/Utf8.h"
#include "tools/src/authoring/PackTexts.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

// Latin, Greek and Cyrillic letters, for the players' names. Includes combining accents, which some keyboards
// write.
constexpr const char* kLetterRanges = "20-7E,A0-52F,1E00-1EFF,2010-205E,20AC,2122,2190-2193,2212";

// Returns the 3,755 most common Chinese characters, those of the standard GB2312's first level.
std::string CommonChineseCharacters() {
    std::string gb2312Text, utf8Text;
    for (int row = 0xB0; row <= 0xD7; ++row)
        for (int cell = 0xA1; cell <= (row == 0xD7 ? 0xF9 : 0xFE); ++cell)
            gb2312Text += {char(row), char(cell)};
    utf8Text.resize(gb2312Text.size() * 2);
    char *input = gb2312Text.data(), *output = utf8Text.data();
    size_t inputBytesLeft = gb2312Text.size(), outputBytesLeft = utf8Text.size();
    iconv_t converter = iconv_open("UTF-8", "GB2312");
    if (converter == iconv_t(-1) ||
        iconv(converter, &input, &inputBytesLeft, &output, &outputBytesLeft) == size_t(-1))
        throw std::runtime_error("the characters of GB2312 can't be listed");
    iconv_close(converter);
    utf8Text.resize(utf8Text.size() - outputBytesLeft);
    return utf8Text;
}

// Returns the codes of a text's characters: "4E00,4E01". hb-subset would read the text itself in the
// machine's locale, which may lack these characters.
std::string CharacterCodes(const std::string& text) {
    const std::u32string letters = engine::FromUtf8(text);
    std::ostringstream codes;
    for (char32_t letter : std::set<char32_t>(letters.begin(), letters.end()))
        codes << std::hex << static_cast<uint32_t>(letter) << ',';
    return codes.str();
}

void PackFonts(Packer& packer) {
    if (!packer.IsShipped()) return;
    const std::string fontPrefix = "/usr/share/fonts/truetype/noto/NotoSans-Condensed";
    for (auto [name, weight] : {std::pair("strong", "ExtraBold"), std::pair("text", "SemiBold")})
        packer.PlanJob(
            {std::string("font ") + name, {}, [name, fontFile = fontPrefix + weight + ".ttf"](PackJob& job) {
                 job.Add(
                     std::string("Fonts/") + name + ".ttf",
                     RunProgram({"hb-subset", "--output-file=/dev/stdout", "--no-hinting", "--notdef-outline",
                                 std::string("--unicodes=") + kLetterRanges, fontFile}));
             }});
    packer.PlanJob({"font chinese", {"content/texts/texts.csv"}, [](PackJob& job) {
                        std::vector<game::TableFault> faults; // reported by the step that packs the texts
                        // "∞" is missing in the other fonts.
                        std::string neededCharacters =
                            game::PackTexts({"content"}, faults)["Chinese"] + CommonChineseCharacters() + "∞";
                        job.Add("Fonts/chinese.otf",
                                RunProgram({"hb-subset", "--output-file=/dev/stdout", "--no-hinting",
                                            "--layout-features=", "--face-index=2",
                                            "--unicodes=" + CharacterCodes(neededCharacters),
                                            "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc"}));
                    }});
}
REGISTER_PACK_STEP(PackFonts)

} // namespace

} // namespace pack
