// Stand-ins for the store that the game was installed from, with its five services, and for push
// notifications.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/DateTime.h"
#include "game/core/SceneSingleton.h"
#include "game/core/Singleton.h"

namespace game::SDK {

struct ChannelCtrl {
    explicit ChannelCtrl(std::vector<std::string> ids = {}) : recordList(std::move(ids)) {}
    virtual ~ChannelCtrl() = default;
    const std::vector<std::string> recordList; // IDs of its ad placements
};
struct AdvertisementCtrl : ChannelCtrl {
    using ChannelCtrl::ChannelCtrl;
    bool PlayVideo(const std::string& id) const; // whether the placement exists; there is no video to play
};
struct AnalysisCtrl : ChannelCtrl {};
struct IapCtrl : ChannelCtrl {};
struct PushCtrl : ChannelCtrl {};
struct ShareCtrl : ChannelCtrl {};

class IChannel {
  public:
    virtual ~IChannel() = default;
    virtual AdvertisementCtrl& advertiseCtrl() = 0;
    virtual AnalysisCtrl& analysisCtrl() = 0;
    virtual IapCtrl& iapCtrl() = 0;
    virtual PushCtrl& pushCtrl() = 0;
    virtual ShareCtrl& shareCtrl() = 0;
};

class GoogleChannel : public IChannel {
  public:
    AdvertisementCtrl& advertiseCtrl() override { return advertisement_; }
    AnalysisCtrl& analysisCtrl() override { return analysis_; }
    IapCtrl& iapCtrl() override { return iap_; }
    PushCtrl& pushCtrl() override { return push_; }
    ShareCtrl& shareCtrl() override { return share_; }

  private:
    AdvertisementCtrl advertisement_{{"", ""}};
    AnalysisCtrl analysis_;
    IapCtrl iap_;
    PushCtrl push_;
    ShareCtrl share_;
};

class PlantformSystem : public Singleton<PlantformSystem> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);
    void PlayVideo(const std::string& id);

    std::unique_ptr<IChannel> currentChannel;
};

class PlantFormEvent : public SceneSingleton<PlantFormEvent> {
  public:
    REFLECT(PlantFormEvent, Component)
};

class PushSystem : public Singleton<PushSystem> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);
    // Returns when players would be notified: tomorrow at 12:00 and 20:00. No notification is sent.
    std::array<DateTime, 2> RegistPush() const;
    void TestPush() {}
};

} // namespace game::SDK
