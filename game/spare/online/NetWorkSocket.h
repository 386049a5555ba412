// A line to a server that stays open. Messages that come are events, named by their protocol's digits:
//
//     auto& line = NetWorkSocket::Instance();
//     line.Init(address, 3563);
//     EventCenter::GetEvent(NetWorkSocket::Received("1001"))->Register(this, &Chat::OnMessage);
//     line.SendData("hello");
//
// Connecting, sending and receiving are a worker's: no frame of the game waits for them. The line ends with
// the run; nothing connects it again.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/GameEvent.h"
#include "game/core/Singleton.h"

namespace game {

class NetWorkSocket : public Singleton<NetWorkSocket> {
  public:
    using Received = EventName<uint16_t, std::string>; // the protocol and the message

    NetWorkSocket();
    ~NetWorkSocket();

    AsyncLoadProcess Init(const std::string& ip, int port); // complete once it is connected, or can't be
    // Whether it tries: not while there is a line, nor to what is no IPv4 address.
    bool Connect(const std::string& ip, int port);
    bool IsConnected() const;
    bool SendData(std::string_view message); // false, with a log line, for one that is too long
    void OnClose();

    engine::Event<> OnSocketNetComplete; // connected, or not: `IsConnected` tells

  private:
    class Line;
    void Update();

    std::unique_ptr<Line> m_Server;
    std::optional<AsyncLoadProcess> starting_;
    bool isConnecting_ = false;
};

} // namespace game
