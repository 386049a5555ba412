// A lasting connection to a server. Messages from the server are raised as events, named by their protocol
// number:
//
//     auto& socket = NetWorkSocket::Instance();
//     socket.Init(address, 3563);
//     EventCenter::GetEvent(NetWorkSocket::Received("1001"))->Register(this, &Chat::OnMessage);
//     socket.SendData("hello");
//
// A worker thread connects, sends and receives, so the game never waits. The connection closes when the game
// ends; if it breaks, it isn't restored.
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

    AsyncLoadProcess Init(const std::string& ip, int port); // completes even if connecting fails
    // Returns false without trying if there is a connection already, or if `ip` isn't an IPv4 address.
    bool Connect(const std::string& ip, int port);
    bool IsConnected() const;
    bool SendData(std::string_view message); // false if there is no connection or the message is too long
    void OnClose();

    Event<> OnSocketNetComplete; // connecting has succeeded or failed; see `IsConnected`

  private:
    class Connection;
    void Update(); // called in every frame; raises the events for received messages

    std::unique_ptr<Connection> m_Server;         // the latest connection; null before the first attempt
    std::optional<AsyncLoadProcess> initProcess_; // the startup step that waits for the connection
    bool isConnecting_ = false;
};

} // namespace game
