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
std::string Sent(uint16_t protocol, const std::string& message, bool packed = false, int spoiled = 0) {
    const std::string payload =
        GameEncryption::AESEncryptionByte(packed ? ZlibHelper::CompressBytes(message, 1) : message);
    GameMemoryStream frame;
    frame.WriteUshort(static_cast<uint16_t>(payload.size() + 5));
    frame.WriteUshort(protocol);
    frame.WriteBool(packed);
    frame.WriteUshort(static_cast<uint16_t>(Crc16::CalculateCrc16(payload) + spoiled));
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
    GameMemoryStream read(stream.Bytes());
    EXPECT_EQ(read.ReadShort(), -2);
    EXPECT_EQ(read.ReadUlong(), 1ull << 63);
    EXPECT_EQ(read.ReadFloat(), 0.5f);
    EXPECT_TRUE(read.ReadBool());
    EXPECT_EQ(read.ReadUTF8String(), "猎人");
    EXPECT_THROW(read.ReadInt(), std::out_of_range);
    EXPECT_THROW(GameMemoryStream("\xFF\xFFshort").ReadUTF8String(), std::out_of_range);
    EXPECT_THROW(stream.WriteUTF8String(std::string(65536, 'x')), std::length_error);
}

TEST(Frames, LongMessagesArePackedAndTooLongOnesRefused) {
    EXPECT_EQ(Crc16::CalculateCrc16("123456789"), 0x374B);
    EXPECT_EQ(Crc16::CalculateCrc16(""), 0xFFFF);
    for (auto [length, flag] : {std::pair(200, 0), {201, 1}}) {
        const std::string frame = MakeSendData(std::string(static_cast<size_t>(length), 'x'));
        EXPECT_EQ(GameMemoryStream(frame).ReadUshort() + 2u, frame.size());
        EXPECT_EQ(frame[2], flag) << length;
    }
    std::string noise;
    for (uint32_t i = 1; noise.size() < 70'000; i = i * 1664525 + 1013904223)
        noise += static_cast<char>(i >> 24);
    EXPECT_THROW(MakeSendData(noise), std::length_error);
}

TEST(Frames, AStreamCanBeSplitAnywhere) {
    const std::string stream = Sent(7, "") + Sent(1001, std::string(300, 'x'), true) + Sent(65535, "last");
    for (size_t cut = 0; cut <= stream.size(); ++cut) {
        FrameStream frames;
        std::string heard;
        for (const std::string& part : {stream.substr(0, cut), stream.substr(cut)})
            for (const std::string& frame : frames.Take(part)) {
                const auto message = MakeReceiveData(frame);
                ASSERT_TRUE(message) << cut;
                heard +=
                    std::to_string(message->protocol) + ":" + std::to_string(message->bytes.size()) + " ";
            }
        ASSERT_EQ(heard, "7:0 1001:300 65535:4 ") << cut;
    }
}

TEST(Frames, InvalidFramesAreDropped) {
    const std::string bomb = Sent(1, std::string(2 << 20, 'x'), true);
    const std::string noPacked = Sent(1, "not packed");
    for (const std::string& bad : {Sent(1, "text", false, 1), Sent(1, std::string(300, 'x'), true, 1), bomb,
                                   std::string("\5\0\1\0\1\xFF\xFF", 7)}) {
        LogCapture log;
        EXPECT_FALSE(MakeReceiveData(bad.substr(2)));
        EXPECT_EQ(log.Errors(), 1);
    }
    for (char length = 0; length < 5; ++length)
        EXPECT_THROW(FrameStream().Take(std::string{length, 0}), std::runtime_error);
}

struct SocketTest : testing::Test {
    Runtime runtime;
    std::vector<std::string> heard;

    SocketTest() {
        Root::AddToScene();
        EventCenter::GetEvent(NetWorkSocket::Received("1"))
            ->Register([this](uint16_t, const std::string& message) { heard.push_back(message); });
    }
    ~SocketTest() override { EventCenter::Clear("1"); }

    template <class F>
    bool Frames(F&& over) { // runs frames until `over()`, for ten seconds at most
        for (int i = 0; i < 10'000 && !over(); ++i) {
            runtime.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return over();
    }
};

TEST_F(SocketTest, SixAnswersAreHandledInEachFrame) {
    auto server = std::make_unique<desktop::SocketPort>();
    NetWorkSocket& line = NetWorkSocket::Instance();
    const AsyncLoadProcess process = line.Init("127.0.0.1", server->Port());
    line.SendData("early"); // sent as soon as it is connected
    ASSERT_TRUE(Frames([&] { return process.IsDone(); }));
    EXPECT_TRUE(line.IsConnected());
    EXPECT_FALSE(line.Connect("127.0.0.1", server->Port())) << "there is a connection already";
    ASSERT_TRUE(Frames([&] { return heard.size() == 1; }));
    const std::string essay(60'000, 'x');
    for (int i = 0; i < 10; ++i) line.SendData(essay);
    std::this_thread::sleep_for(std::chrono::milliseconds(300)); // so that all answers wait in the queue
    line.OnClose();
    ASSERT_TRUE(line.Connect("127.0.0.1", server->Port()));
    size_t most = 0, before = heard.size();
    ASSERT_TRUE(Frames([&] {
        most = std::max(most, heard.size() - before);
        before = heard.size();
        return heard.size() == 11;
    }));
    EXPECT_LE(most, 6u);
    EXPECT_EQ(heard.back(), essay);

    server = nullptr;
    ASSERT_TRUE(Frames([&] { return !line.IsConnected(); }));
    EXPECT_FALSE(line.SendData("nobody hears it"));
    server = std::make_unique<desktop::SocketPort>();
    EXPECT_TRUE(line.Connect("127.0.0.1", server->Port())) << "it can connect again";
}

TEST_F(SocketTest, ConnectingFailsWithoutAServer) {
    int port;
    {
        port = desktop::SocketPort().Port();
    }
    NetWorkSocket& line = NetWorkSocket::Instance();
    const AsyncLoadProcess refused = line.Init("127.0.0.1", port);
    ASSERT_TRUE(Frames([&] { return refused.IsDone(); }));
    EXPECT_FALSE(line.IsConnected());
    EXPECT_TRUE(line.Init("no address", port).IsDone());
    line.Connect("10.255.255.1", port); // no server answers there
    const auto begin = std::chrono::steady_clock::now();
    line.OnClose();
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(1));
}

} // namespace
