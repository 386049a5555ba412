// The lasting socket connection: the format of its messages, and how it deals with bad servers.
#include "game/spare/online/NetWorkSocket.h"

#include <thread>

#include <gtest/gtest.h>

#include "desktop/server/SocketPort.h"
#include "engine/base/Log.h"
#include "game/core/EventCenter.h"
#include "game/data/CompressTools.h"
#include "game/data/GameEncryption.h"
#include "game/spare/online/Frames.h"
#include "game/spare/online/GameMemoryStream.h"
#include "tests/core/Root.h"

using namespace game;

namespace {

// A frame as the server sends it.
std::string ServerFrame(uint16_t protocol, const std::string& message, bool isCompressed = false,
                        int checksumError = 0) {
    const std::string payload =
        GameEncryption::AESEncryptionByte(isCompressed ? ZlibHelper::CompressBytes(message, 1) : message);
    GameMemoryStream frame;
    frame.WriteUshort(static_cast<uint16_t>(payload.size() + 5));
    frame.WriteUshort(protocol);
    frame.WriteBool(isCompressed);
    frame.WriteUshort(static_cast<uint16_t>(Crc16::CalculateCrc16(payload) + checksumError));
    frame.WriteBytes(payload);
    return frame.Bytes();
}

TEST(Frames, ValuesComeBackInOrder) {
    GameMemoryStream stream;
    stream.WriteShort(-2);
    stream.WriteUlong(1ull << 63);
    stream.WriteFloat(0.5f);
    stream.WriteBool(1);
    stream.WriteUTF8String("猎人");
    EXPECT_EQ(stream.Bytes().substr(0, 2), "\xFE\xFF");
    GameMemoryStream reader(stream.Bytes());
    EXPECT_EQ(reader.ReadShort(), -2);
    EXPECT_EQ(reader.ReadUlong(), 1ull << 63);
    EXPECT_EQ(reader.ReadFloat(), 0.5f);
    EXPECT_TRUE(reader.ReadBool());
    EXPECT_EQ(reader.ReadUTF8String(), "猎人");
    EXPECT_THROW(reader.ReadInt(), std::out_of_range);
    EXPECT_THROW(GameMemoryStream("\xFF\xFFshort").ReadUTF8String(), std::out_of_range);
    EXPECT_THROW(stream.WriteUTF8String(std::string(65536, 'x')), std::length_error);
}

TEST(Frames, LongMessagesArePackedAndTooLongOnesRefused) {
    EXPECT_EQ(Crc16::CalculateCrc16("123456789"), 0x374B);
    EXPECT_EQ(Crc16::CalculateCrc16(""), 0xFFFF);
    for (auto [length, isCompressed] : {std::pair(200, 0), {201, 1}}) {
        const std::string frame = MakeSendData(std::string(static_cast<size_t>(length), 'x'));
        EXPECT_EQ(GameMemoryStream(frame).ReadUshort() + 2u, frame.size());
        EXPECT_EQ(frame[2], isCompressed) << length;
    }
    std::string noise;
    for (uint32_t i = 1; noise.size() < 70'000; i = i * 1664525 + 1013904223)
        noise += static_cast<char>(i >> 24);
    EXPECT_THROW(MakeSendData(noise), std::length_error);
}

TEST(Frames, AStreamCanBeSplitAnywhere) {
    const std::string stream =
        ServerFrame(7, "") + ServerFrame(1001, std::string(300, 'x'), true) + ServerFrame(65535, "last");
    for (size_t cutPosition = 0; cutPosition <= stream.size(); ++cutPosition) {
        FrameStream frames;
        std::string received;
        for (const std::string& piece : {stream.substr(0, cutPosition), stream.substr(cutPosition)})
            for (const std::string& frame : frames.AddBytes(piece)) {
                const auto message = MakeReceiveData(frame);
                ASSERT_TRUE(message) << cutPosition;
                received +=
                    std::to_string(message->protocol) + ":" + std::to_string(message->bytes.size()) + " ";
            }
        ASSERT_EQ(received, "7:0 1001:300 65535:4 ") << cutPosition;
    }
}

TEST(Frames, InvalidFramesAreDropped) {
    const std::string oversized = ServerFrame(1, std::string(2 << 20, 'x'), true);
    for (const std::string& badFrame :
         {ServerFrame(1, "text", false, 1), ServerFrame(1, std::string(300, 'x'), true, 1), oversized,
          std::string("\5\0\1\0\1\xFF\xFF", 7)}) {
        LogCapture log;
        EXPECT_FALSE(MakeReceiveData(badFrame.substr(2)));
        EXPECT_EQ(log.Errors(), 1);
    }
    for (char length = 0; length < 5; ++length)
        EXPECT_THROW(FrameStream().AddBytes(std::string{length, 0}), std::runtime_error);
}

struct SocketTest : testing::Test {
    Runtime runtime;
    std::vector<std::string> messages;

    SocketTest() {
        Root::AddToScene();
        EventCenter::GetEvent(NetWorkSocket::Received("1"))
            ->Register([this](uint16_t, const std::string& message) { messages.push_back(message); });
    }
    ~SocketTest() override { EventCenter::Clear("1"); }

    template <class F>
    bool RunUntil(F&& isDone) { // runs frames until `isDone()`, for ten seconds at most
        for (int i = 0; i < 10'000 && !isDone(); ++i) {
            runtime.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isDone();
    }
};

TEST_F(SocketTest, SixAnswersAreHandledInEachFrame) {
    auto server = std::make_unique<desktop::SocketPort>();
    NetWorkSocket& socket = NetWorkSocket::Instance();
    const AsyncLoadProcess process = socket.Init("127.0.0.1", server->Port());
    socket.SendData("early"); // sent as soon as it is connected
    ASSERT_TRUE(RunUntil([&] { return process.IsDone(); }));
    EXPECT_TRUE(socket.IsConnected());
    EXPECT_FALSE(socket.Connect("127.0.0.1", server->Port())) << "there is a connection already";
    ASSERT_TRUE(RunUntil([&] { return messages.size() == 1; }));
    const std::string longMessage(60'000, 'x');
    for (int i = 0; i < 10; ++i) socket.SendData(longMessage);
    std::this_thread::sleep_for(std::chrono::milliseconds(300)); // so that all answers wait in the queue
    socket.OnClose();
    ASSERT_TRUE(socket.Connect("127.0.0.1", server->Port()));
    size_t maxPerFrame = 0, previousCount = messages.size();
    ASSERT_TRUE(RunUntil([&] {
        maxPerFrame = std::max(maxPerFrame, messages.size() - previousCount);
        previousCount = messages.size();
        return messages.size() == 11;
    }));
    EXPECT_LE(maxPerFrame, 6u);
    EXPECT_EQ(messages.back(), longMessage);

    server = nullptr;
    ASSERT_TRUE(RunUntil([&] { return !socket.IsConnected(); }));
    EXPECT_FALSE(socket.SendData("nobody hears it"));
    server = std::make_unique<desktop::SocketPort>();
    EXPECT_TRUE(socket.Connect("127.0.0.1", server->Port())) << "it can connect again";
}

TEST_F(SocketTest, ConnectingFailsWithoutAServer) {
    int port;
    {
        port = desktop::SocketPort().Port();
    }
    NetWorkSocket& socket = NetWorkSocket::Instance();
    const AsyncLoadProcess process = socket.Init("127.0.0.1", port);
    ASSERT_TRUE(RunUntil([&] { return process.IsDone(); }));
    EXPECT_FALSE(socket.IsConnected());
    EXPECT_TRUE(socket.Init("no address", port).IsDone());
    socket.Connect("10.255.255.1", port); // no server answers there
    const auto startTime = std::chrono::steady_clock::now();
    socket.OnClose();
    EXPECT_LT(std::chrono::steady_clock::now() - startTime, std::chrono::seconds(1));
}

} // namespace
