// Pictures from afar.
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/services/Application.h"
#include "engine/ui/Sprite.h"
#include "game/online/http/NetWorkHttp.h"

using namespace game;

namespace {

struct Transfers : testing::Test {
    Runtime runtime;
    NetWorkHttp& http = NetWorkHttp::Instance();
    int asked = 0;
    std::string answer;

    Transfers() {
        std::filesystem::remove_all(Application::DataFolder() + "/ImageCache");
        Web::AnswerFrom("http://far.example", [this](const WebRequest&) {
            ++asked;
            return WebReply{.body = answer};
        });
    }
    int Width(const std::string& url) { // of the picture there; 0 without one
        int width = -1;
        http.DownloadPic(url, {}, "id", [&](const std::string&, const std::shared_ptr<Sprite>& sprite) {
            width = sprite ? sprite->width : 0;
        });
        runtime.Run(0.5);
        return width;
    }
};

TEST_F(Transfers, APictureIsFetchedOnceAndWhatIsNoneNeverKept) {
    answer = "<html>not found</html>";
    EXPECT_EQ(Width("http://far.example/elk"), 0);
    answer = Picture(3, 2, {1, 0, 0, 1}).Png();
    EXPECT_EQ(Width("http://far.example/elk"), 3);
    answer = Picture(5, 2, {1, 0, 0, 1}).Png();
    EXPECT_EQ(Width("http://far.example/elk"), 3);
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(Width("http://far.example/hare"), 5);
    EXPECT_EQ(Width("file-that-is-nowhere"), 0);
}

} // namespace
