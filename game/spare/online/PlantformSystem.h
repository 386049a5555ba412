// The store that the game came from, with its five areas, and the reminders that it would show.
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
    const std::vector<std::string> recordList; // the ids of its places
};
struct AdvertisementCtrl : ChannelCtrl {
    using ChannelCtrl::ChannelCtrl;
    bool PlayVideo(const std::string& id) const; // whether it knows the place; it has no videos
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
    REFLECT(PlantFormEvent, engine::Component)
};

class PushSystem : public Singleton<PushSystem> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);
    // When players would be reminded: tomorrow at noon and at eight in the evening. Nothing reminds them.
    std::array<DateTime, 2> RegistPush() const;
    void TestPush() {}
};

} // namespace game::SDK
