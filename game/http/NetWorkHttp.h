// HTTP requests to the game's servers.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/reflect/Json.h"
#include "engine/services/Web.h"
#include "game/core/FormatText.h"
#include "game/core/Singleton.h"

namespace engine {
class Sprite;
}

namespace game {

// The server's answer to an upload.
struct ReturnValueBase {
    int32_t result = 0, msgCode = 0;
    bool GetState() const { return result != 0; }
    REFLECT(ReturnValueBase, void, result, msgCode)
};
template <class T>
struct ReturnValue : ReturnValueBase {
    T data{};
    REFLECT(ReturnValue, ReturnValueBase, data)
};
template <class T>
struct ReturnValueArray : ReturnValueBase {
    std::vector<T> data;
    REFLECT(ReturnValueArray, ReturnValueBase, data)
};

class NetWorkHttp : public Singleton<NetWorkHttp> {
  public:
    using Answer = std::function<void(const std::string&)>;

    // Calls `callBack` with the body of the answer, or `FailcallBack` with an error message, in a later
    // frame. If `callBack` throws, `FailcallBack` is called as well.
    void Get(const std::string& url, Answer callBack, Answer FailcallBack, int timeOut = 0);

    // ---- Parts of a request, for `ServerCall` ----
    static std::string CombineGetUrl(const std::string& url, const WebFields& args); // escapes `args`
    static WebFields GetServerHeader(); // contains the session's token

    // ---- Not used by the game ----
    template <class T>
    static std::string GetJson(const T& value) { // texts and numbers as plain text, other values as JSON
        if constexpr (std::is_convertible_v<T, std::string>)
            return value;
        else if constexpr (std::is_same_v<T, char>)
            return {value};
        else if constexpr (std::is_floating_point_v<T>)
            return ToText(value);
        else
            return OneLine(value);
    }
    static bool OpenWeb(const std::string& url); // in the player's browser
    // Downloads and loads pictures. The sprite is null if there is no valid picture. Downloaded pictures are
    // cached in the data folder.
    using PictureCallback = std::function<void(const std::string& id, std::shared_ptr<Sprite> sprite)>;
    void DownloadPic(const std::string& url, const WebFields& header, const std::string& pictureId,
                     PictureCallback callBack);
    void LoadLocalPic(const std::string& path, const std::string& pictureId, PictureCallback callBack);
    // Uploads the files and the fields `args` as one form. Shows a loading screen through `onWaiting`, unless
    // `RunInBackGround`.
    template <class T>
    void UploadFile(const std::string& url, const std::vector<std::string>& filesPath, const WebFields& args,
                    const WebFields& header, std::function<void(const ReturnValueArray<T>&)> callBack,
                    bool RunInBackGround) {
        Upload(url, filesPath, args, header, RunInBackGround, [callBack](const std::string& reply) {
            ReturnValueArray<T> value;
            const bool isValid = !reply.empty() && FromJson(reply, value, false).empty();
            if (isValid && callBack) callBack(value);
            return isValid;
        });
    }
    std::function<void(bool)> onWaiting; // true = open the loading screen, false = close it

  private:
    void Upload(const std::string& url, const std::vector<std::string>& filePaths, const WebFields& args,
                const WebFields& header, bool isInBackground,
                std::function<bool(const std::string&)> readReply);
};

} // namespace game
