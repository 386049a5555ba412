#include "game/world/role/Buff.h"

#include <algorithm>
#include <map>

#include "game/core/ConstKey.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/data/DataMgr.h"
#include "game/data/config/GeneralTables.h"

namespace game {

namespace {

using enum BuffID;
using Ids = std::vector<BuffID>;

// The buff on the left can't begin while one of the others is on.
const std::map<BuffID, Ids>& Rejects() {
    static const std::map<BuffID, Ids> rejects = {
        {Draw, {Shot, Reload, DrawBreak, EquipArrow, UseEagleEyeSkill, PVPSkill, PVPSkillAnim}},
        {Shot, {DrawBreak, PreDrawBreak, Reload, EquipArrow, UseEagleEyeSkill, PVPSkill, PVPSkillAnim}},
        {HoldBreath, {EnterShow, Reload, EquipArrow, PVPSkillAnim}},
        {Reload, {Draw, InitPlayer, Shot, UseEagleEyeSkill, NodeMoving, PVPSkill}},
        {UseEagleEyeSkill,
         {Shot, Reload, Draw, HoldBreath, EquipArrow, GunReload, GunPreReload, GunOpenAim, GunFire, GunHoldFire, GunHold}},
        {PVPSkill, {Shot, Reload, Draw, HoldBreath, EquipArrow, Death, PVPSkillAnim}},
        {EquipArrow, {Reload, Shot, UseEagleEyeSkill, PVPSkill}},
        {DrawFull, {Reload, PVPSkillAnim}},
        {Death, {Reload, Shot, UseEagleEyeSkill, EquipArrow, Draw, GunTakePhone}},
        {GunOpenAim, {GunAim, GunReload, GunFire, GunPreReload, GunTakePhone}},
        {GunCloseAim, {GunFire, GunTakePhone}},
        {GunFire, {GunReload, GunPreReload, GunTakePhone, UseEagleEyeSkill}},
        {GunReload, {GunTakePhone, UseEagleEyeSkill}},
        {GunHold, {GunReload, GunPreReload, UseEagleEyeSkill}},
    };
    return rejects;
}

// The buff on the right needs the one on the left, and ends with it.
constexpr std::pair<BuffID, BuffID> kBases[] = {{Draw, DrawShot}};

} // namespace

std::vector<Buff*> BuffElement::buff() const {
    std::vector<Buff*> all;
    for (const auto& each : buffs_) all.push_back(each.get());
    return all;
}

Buff* BuffElement::GetBuff(BuffID id) const {
    for (const auto& each : buffs_)
        if (each->buffID == id) return each.get();
    return nullptr;
}

Buff* BuffElement::AddBuff(BuffID id, BuffType type, int maxLayCount, float time) {
    if (auto rejects = Rejects().find(id); rejects != Rejects().end())
        for (BuffID other : rejects->second)
            if (ContainBuff(other)) return nullptr;
    for (auto [base, dependant] : kBases)
        if (dependant == id && !ContainBuff(base)) return nullptr;

    std::string name = "0";
    if (auto row = DataMgr::Instance().GetSqlService<BuffData>().Where(
            [key = ToText(id)](const BuffData& each) { return each.buffID == key; })) {
        type = static_cast<BuffType>(row->type);
        maxLayCount = row->maxLayCount;
        time = row->duation;
        name = std::to_string(row->name);
    }
    if (type != BuffType::Ignore && type != BuffType::AdditionRestart) return nullptr;

    Buff* buff = GetBuff(id);
    if (buff && type == BuffType::Ignore) return nullptr;
    if (buff) {
        buff->layCount = std::min(buff->layCount + 1, buff->maxLayCount);
    } else {
        buff = buffs_.emplace_back(std::make_unique<Buff>()).get();
        buff->buffID = id;
        buff->name = name;
        buff->type = type;
        buff->maxLayCount = maxLayCount;
        if (time != 0) {
            buff->duationTime = Timer::Create(time);
            buff->duationTime->OnComplete.Add(buff, &Buff::OnTimeOut);
        }
    }
    buff->AttachMent = this;
    if (buff->duationTime) buff->duationTime->Restart();
    Ref<Buff> added(buff);
    EventCenter::Dispatch(ConstKey::Event_AddBuff, added);
    if (added) onAddBuff.Raise(*added); // a listener may have ended it at once
    return added.Get();
}

void Buff::OnTimeOut() { AttachMent->Take(buffID); }

std::unique_ptr<Buff> BuffElement::Take(BuffID id) {
    auto found = std::find_if(buffs_.begin(), buffs_.end(), [id](const auto& each) { return each->buffID == id; });
    if (found == buffs_.end()) return nullptr;
    std::unique_ptr<Buff> taken = std::move(*found);
    buffs_.erase(found);
    if (taken->duationTime) taken->duationTime->Stop();
    EventCenter::Dispatch(ConstKey::Event_RemoveBuff, taken.get());
    for (auto [base, dependant] : kBases)
        if (base == id) Take(dependant);
    return taken;
}

bool BuffElement::RemoveBuff(BuffID id) {
    std::unique_ptr<Buff> removed = Take(id);
    if (removed) onRemoveBuff.Raise(*removed);
    return removed != nullptr;
}

void BuffElement::RemoveAllBuff() {
    for (size_t i = buffs_.size(); i-- > 0;)
        if (i < buffs_.size()) RemoveBuff(buffs_[i]->buffID);
}

// Their countdowns end too: one that ran on would strike a later buff of the same kind.
void BuffElement::Clear() {
    for (const auto& each : buffs_)
        if (each->duationTime) each->duationTime->Dispose();
    buffs_.clear();
}

} // namespace game
