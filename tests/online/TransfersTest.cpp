// Downloads of pictures, and uploads of files.
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/frame/Runtime.h"
#include "engine/services/Application.h"
#include "engine/ui/Sprite.h"
#include "game/http/NetWorkHttp.h"

using namespace game;

namespace {

struct StoredFile {
    std::string name;
    REFLECT(StoredFile, void, name)
};

struct Transfers : testing::Test {
    Runtime runtime;
    NetWorkHttp& http = NetWorkHttp::Instance();
    int asked = 0;
    WebRequest last;
    std::string answer;

    Transfers() {
        std::filesystem::remove_all(Application::DataFolder() + "/ImageCache");
        Web::AnswerFrom("http://far.example", [this](const WebRequest& request) {
            ++asked;
            last = request;
            return WebReply{.body = answer};
        });
    }
    int Width(const std::string& url) { // of the downloaded picture; 0 if there is none
        int width = -1;
        http.DownloadPic(url, {}, "id", [&](const std::string&, const std::shared_ptr<Sprite>& sprite) {
            width = sprite ? sprite->width : 0;
        });
        runtime.Run(0.5);
        return width;
    }
};

TEST_F(Transfers, APictureIsDownloadedOnceAndInvalidDataIsNotCached) {
    answer = "<html>not found</html>";
    EXPECT_EQ(Width("http://far.example/elk"), 0);
    answer = Picture(3, 2, {1, 0, 0, 1}).Png();
    EXPECT_EQ(Width("http://far.example/elk"), 3);
    answer = Picture(5, 2, {1, 0, 0, 1}).Png();
    EXPECT_EQ(Width("http://far.example/elk"), 3);
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(Width("http://far.example/hare"), 5);
}

TEST_F(Transfers, AnUploadSendsFilesAndFieldsAndClosesItsScreen) {
    const std::string file = Application::DataFolder() + "/note \"1\".txt";
    WriteFile(file, "--part\r\n\0bytes");
    std::string waits, stored;
    http.onWaiting = [&](bool opens) { waits += opens ? '[' : ']'; };
    for (const char* reply :
         {R"({"result": 1, "msgCode": 0, "data": [{"name": "a"}, {"name": "b"}]})", "soon"}) {
        answer = reply;
        http.UploadFile<StoredFile>(
            "http://far.example/up", {file, "/nowhere"}, {{"player", "7"}}, {},
            [&](const ReturnValueArray<StoredFile>& value) {
                EXPECT_TRUE(value.GetState());
                for (const StoredFile& each : value.data) stored += each.name;
            },
            false);
        runtime.Run(0.5);
    }
    EXPECT_EQ(stored, "ab");
    EXPECT_EQ(waits, "[][]");
    EXPECT_NE(last.body.find("filename=\"note _1_.txt\""), std::string::npos) << last.body;
    EXPECT_NE(last.body.find("name=\"player\"\r\n\r\n7\r\n"), std::string::npos) << last.body;
    http.onWaiting = nullptr;
}

} // namespace
