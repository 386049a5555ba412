// One text in all languages.
#pragma once

#include <string>

#include "game/core/Common.h"

namespace game {

struct LangInfo {
    std::string ID, type, Chinese, English, Russian, Japanese, Portuguese, French, Korean, Spanish, Turkish,
        Italian, Germany, TraditionalChinese;
    REFLECT(LangInfo, void, ID, type, Chinese, English, Russian, Japanese, Portuguese, French, Korean,
            Spanish, Turkish, Italian, Germany, TraditionalChinese)
};

struct LangData {
    explicit LangData(const LangInfo& row)
        : chinese(row.Chinese), english(row.English), Russian(row.Russian), Japanese(row.Japanese),
          Portuguese(row.Portuguese), French(row.French), Korean(row.Korean), Spanish(row.Spanish),
          Turkish(row.Turkish), Italian(row.Italian), Germany(row.Germany),
          TraditionalChinese(row.TraditionalChinese) {}
    std::string chinese, english, Russian, Japanese, Portuguese, French, Korean, Spanish, Turkish, Italian,
        Germany, TraditionalChinese;
};

} // namespace game
