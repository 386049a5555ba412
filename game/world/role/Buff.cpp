#include "game/world/role/Buff.h"

#include <algorithm>
#include <map>

#include "game/core/EventCenter.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/world/WorldEvents.h"

namespace game {

namespace {

using enum BuffID;
using Ids = std::vector<BuffID>;

// A buff can't begin while one of those listed for it is active.
const std::map<BuffID, Ids>& BuffConflicts() {
    static const std::map<BuffID, Ids> conflicts = {
        {Draw, {Shot, Reload, DrawBreak, EquipArrow, UseEagleEyeSkill, PVPSkill, PVPSkillAnim}},
        {Shot, {DrawBreak, PreDrawBreak, Reload, EquipArrow, UseEagleEyeSkill, PVPSkill, PVPSkillAnim}},
        {HoldBreath, {EnterShow, Reload, EquipArrow, PVPSkillAnim}},
        {Reload, {Draw, InitPlayer, Shot, UseEagleEyeSkill, NodeMoving, PVPSkill}},
        {UseEagleEyeSkill,
         {Shot, Reload, Draw, HoldBreath, EquipArrow, GunReload, GunPreReload, GunOpenAim, GunFire,
          GunHoldFire, GunHold}},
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
    return conflicts;
}

// The second buff requires the first, and ends with it.
constexpr std::pair<BuffID, BuffID> kBuffRequirements[] = {{Draw, DrawShot}};

} // namespace

Buff::Buff(BuffID id, const BuffData& row, BuffElement& holder)
    : buffID(id), name(std::to_string(row.name)), type(static_cast<BuffType>(row.type)),
      maxLayCount(row.maxLayCount), duationTime(row.duation == 0 ? nullptr : Timer::Create(row.duation)),
      AttachMent(holder) {}

std::shared_ptr<Buff> BuffElement::GetBuff(BuffID id) const {
    auto found = std::ranges::find_if(buffs_, [id](const auto& each) { return each->buffID == id; });
    return found == buffs_.end() ? nullptr : *found;
}

// ---- Adding ----

bool BuffElement::IsRefused(BuffID id) const {
    if (auto conflicts = BuffConflicts().find(id); conflicts != BuffConflicts().end())
        for (BuffID conflictingID : conflicts->second)
            if (ContainBuff(conflictingID)) return true;
    for (auto [requiredID, dependentID] : kBuffRequirements)
        if (dependentID == id && !ContainBuff(requiredID)) return true;
    return false;
}

// Listeners run during this call. They may add and remove buffs, including this one.
std::shared_ptr<Buff> BuffElement::AddBuff(BuffID id, BuffType type, int maxLayCount, float seconds) {
    if (IsRefused(id)) return nullptr;
    auto row =
        Table<BuffData>().Where([name = ToText(id)](const BuffData& each) { return each.buffID == name; });
    std::shared_ptr<Buff> buff =
        AddOrStack(id, row ? *row : BuffData::GetDefault(ToText(id), seconds, type, maxLayCount));
    if (!buff) return nullptr;
    if (buff->duationTime) buff->duationTime->Restart();
    EventCenter::Dispatch(ConstKey::Event_AddBuff, buff.get());
    onAddBuff.Raise(*buff);
    return buff;
}

// Returns the new buff, or the active one with one more layer. Returns null if it can't be added now.
std::shared_ptr<Buff> BuffElement::AddOrStack(BuffID id, const BuffData& row) {
    auto type = static_cast<BuffType>(row.type);
    // No rules exist for the other types.
    if (type != BuffType::Ignore && type != BuffType::AdditionRestart) return nullptr;
    if (auto buff = GetBuff(id)) {
        if (type == BuffType::Ignore) return nullptr;
        if (buff->layCount < buff->maxLayCount) ++buff->layCount;
        return buff;
    }
    auto& buff = buffs_.emplace_back(std::make_shared<Buff>(id, row, *this));
    if (buff->duationTime) buff->duationTime->OnComplete.Add([this, id] { RemoveWithDependents(id); });
    return buff;
}

// ---- Removing ----

std::shared_ptr<Buff> BuffElement::RemoveWithDependents(BuffID id) {
    std::shared_ptr<Buff> removedBuff = GetBuff(id);
    if (!removedBuff) return nullptr;
    if (removedBuff->duationTime) removedBuff->duationTime->Stop();
    std::erase(buffs_, removedBuff);
    EventCenter::Dispatch(ConstKey::Event_RemoveBuff, removedBuff.get());
    for (auto [requiredID, dependentID] : kBuffRequirements)
        if (requiredID == id) RemoveWithDependents(dependentID);
    return removedBuff;
}

bool BuffElement::RemoveBuff(BuffID id) {
    std::shared_ptr<Buff> removedBuff = RemoveWithDependents(id);
    if (removedBuff) onRemoveBuff.Raise(*removedBuff);
    return removedBuff != nullptr;
}

void BuffElement::RemoveAllBuff() {
    for (size_t i = buffs_.size(); i-- > 0;)
        if (i < buffs_.size()) RemoveBuff(buffs_[i]->buffID); // removing the last one may have removed others
}

// Also stops the timers. Otherwise, they would remove a later buff of the same type.
void BuffElement::Clear() {
    for (const auto& each : buffs_)
        if (each->duationTime) each->duationTime->Dispose();
    buffs_.clear();
}

} // namespace game
