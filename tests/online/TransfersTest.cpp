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
    int requestCount = 0;
    WebRequest lastRequest;
    std::string replyBody;

    Transfers() {
        std::filesystem::remove_all(Application::DataFolder() + "/ImageCache");
        Web::AnswerFrom("http://far.example", [this](const WebRequest& request) {
            ++requestCount;
            lastRequest = request;
            return WebReply{.body = replyBody};
        });
    }
    int DownloadedWidth(const std::string& url) { // of the downloaded picture; 0 if there is none
        int width = -1;
        http.DownloadPic(url, {}, "id", [&](const std::string&, const std::shared_ptr<Sprite>& sprite) {
            width = sprite ? sprite->width : 0;
        });
        runtime.Run(0.5);
        return width;
    }
};

TEST_F(Transfers, APictureIsDownloadedOnceAndInvalidDataIsNotCached) {
    replyBody = "<html>not found</html>";
    EXPECT_EQ(DownloadedWidth("http://far.example/elk"), 0);
    replyBody = Picture(3, 2, {1, 0, 0, 1}).Png();
    EXPECT_EQ(DownloadedWidth("http://far.example/elk"), 3);
    replyBody = Picture(5, 2, {1, 0, 0, 1}).Png();
    EXPECT_EQ(DownloadedWidth("http://far.example/elk"), 3);
    EXPECT_EQ(requestCount, 2);
    EXPECT_EQ(DownloadedWidth("http://far.example/hare"), 5);
}

TEST_F(Transfers, AnUploadSendsFilesAndFieldsAndClosesItsScreen) {
    const std::string filePath = Application::DataFolder() + "/note \"1\".txt";
    WriteFile(filePath, "--part\r\n\0bytes");
    std::string screenEvents, storedNames;
    http.onWaiting = [&](bool isOpening) { screenEvents += isOpening ? '[' : ']'; };
    for (const char* reply :
         {R"({"result": 1, "msgCode": 0, "data": [{"name": "a"}, {"name": "b"}]})", "soon"}) {
        replyBody = reply;
        http.UploadFile<StoredFile>(
            "http://far.example/up", {filePath, "/nowhere"}, {{"player", "7"}}, {},
            [&](const ReturnValueArray<StoredFile>& value) {
                EXPECT_TRUE(value.GetState());
                for (const StoredFile& each : value.data) storedNames += each.name;
            },
            false);
        runtime.Run(0.5);
    }
    EXPECT_EQ(storedNames, "ab");
    EXPECT_EQ(screenEvents, "[][]");
    EXPECT_NE(lastRequest.body.find("filename=\"note _1_.txt\""), std::string::npos) << lastRequest.body;
    EXPECT_NE(lastRequest.body.find("name=\"player\"\r\n\r\n7\r\n"), std::string::npos) << lastRequest.body;
    http.onWaiting = nullptr;
}

} // namespace
