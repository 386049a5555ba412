#include "game/world/ChapterController.h"

#include "game/ui/windows/UIController.h"
#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "game/core/EventCenter.h"
#include "game/data/Rows.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"
#include "game/ui/WindowEvents.h"
#include "game/world/WorldEvents.h"

namespace game {

AsyncLoadProcess ChapterController::Init(AsyncLoadProcess process) {
    process.Reset();
    constexpr size_t kPlayableChapters = 6; // chapters that can be played; the seventh is only announced
    const auto& chapterRows = Table<ChapterData>().tableList();
    currentChapter = nullptr;
    chapters.clear();
    for (size_t i = 0; i < std::min(chapterRows.size(), kPlayableChapters + 1); ++i)
        chapters.push_back(std::make_unique<Chapter>(*chapterRows[i], i < kPlayableChapters));
    if (chapterRows.size() <= kPlayableChapters)
        Log::Error("ChapterData needs seven rows and has " + std::to_string(chapterRows.size()));
    const auto& progressRows = Table<PlayerProgressData>().tableList();
    for (const auto& chapter : chapters) chapter->InitPlayerData(progressRows);
    for (const auto& chapter : chapters) chapter->InitCurrentMission();
    UIController::Instance().OnLevelsShown.Add(this, &ChapterController::DispatchSelectedChapter);
    process.SetComplete();
    return process;
}

// ---- Finding ----

static Chapter* FindChapter(const std::vector<std::unique_ptr<Chapter>>& chapters,
                            const std::function<bool(const Chapter&)>& isMatch) {
    for (const auto& chapter : chapters)
        if (isMatch(*chapter)) return chapter.get();
    return nullptr;
}

Chapter* ChapterController::GetChapter(int id) const {
    return FindChapter(chapters, [id](const Chapter& chapter) { return chapter.chapterID == id; });
}
Chapter* ChapterController::GetChapterByIndex(int index) const {
    return FindChapter(chapters, [index](const Chapter& chapter) { return chapter.index == index; });
}
Chapter* ChapterController::GetWeaponChpater(const WeaponInfo& weapon) const {
    return FindChapter(chapters, [&](const Chapter& chapter) {
        return std::ranges::find(chapter.missionWeapon, &weapon) != chapter.missionWeapon.end();
    });
}
Chapter* ChapterController::GetChapterByArrayIndex(int index) const {
    return index >= 0 && index < static_cast<int>(chapters.size())
               ? chapters[static_cast<size_t>(index)].get()
               : nullptr;
}

int ChapterController::IndexOf(const Chapter* chapter) const {
    for (size_t i = 0; i < chapters.size(); ++i)
        if (chapters[i].get() == chapter) return static_cast<int>(i);
    return -1;
}

Chapter* ChapterController::GetNextChapter(const Chapter* chapter) const {
    int index = IndexOf(chapter);
    return index < 0 ? nullptr : GetChapterByArrayIndex(index + 1);
}

Chapter* ChapterController::GetNearestChapter() const {
    for (auto chapter = chapters.rbegin(); chapter != chapters.rend(); ++chapter)
        if ((*chapter)->made) return chapter->get();
    return GetChapterByArrayIndex(0);
}

Mission* ChapterController::FindMission(int missionID) const {
    for (const auto& chapter : chapters)
        for (const auto& mode : chapter->modeList)
            for (const auto& mission : mode->missionList)
                if (mission->missionID == missionID) return mission.get();
    return nullptr;
}

std::shared_ptr<LevelInfo> ChapterController::GetLevelData(uint32_t levelID) const {
    std::string path = "Hunt/leveldata/" + std::to_string(levelID) + ".json";
    if (Assets::NeedsDownload("Assets/HotRes/" + path)) return nullptr;
    auto file = AssetKit::ResMgr::Instance().LoadAssets<TextAsset>(path);
    if (!file) return nullptr;
    std::string error;
    auto level = LevelInfo::Read(file->text, error);
    if (!level) Log::Error(path + ":" + error);
    return level;
}

// ---- Choosing ----

Chapter* ChapterController::ChapterAtOffset(int offset) const {
    int index = IndexOf(currentChapter);
    Chapter* neighbour = index < 0 ? nullptr : GetChapterByArrayIndex(index + offset);
    return neighbour ? neighbour : currentChapter;
}

static Mission* CurrentMission(const Chapter& chapter) {
    return chapter.currentMode ? chapter.currentMode->currentMission : nullptr;
}

void ChapterController::RaiseMissionSelected() const {
    onSelectMission.Raise(currentChapter, currentChapter->currentMode, CurrentMission(*currentChapter));
}
void ChapterController::DispatchSelectedMission() const {
    EventCenter::Dispatch(ConstKey::Event_OnSelectLevel, CurrentMission(*currentChapter));
}
void ChapterController::DispatchSelectionEvents() {
    DispatchSelectedMission();
    EventCenter::Dispatch(ConstKey::Event_EnterLevelSelect);
    DispatchSelectedChapter();
}
void ChapterController::DispatchSelectedChapter() {
    if (currentChapter) EventCenter::Dispatch(ConstKey::Event_SelectChapter, currentChapter->chapterID);
}

void ChapterController::SelectChapter(int chapterId, bool DontDispatch) {
    Chapter* chapter = GetChapter(chapterId);
    if (!chapter) return;
    GameDebug::Log("chapter", chapterId);
    currentChapter = chapter;
    RaiseMissionSelected();
    onSelectChapter.Raise(currentChapter);
    if (!DontDispatch) DispatchSelectionEvents();
}

void ChapterController::ResetCurrentChapter() {
    if (currentChapter && !currentChapter->made) SelectChapter(GetNearestChapter()->chapterID, false);
}

void ChapterController::StepChapter(int step) {
    Chapter* neighbour = ChapterAtOffset(step);
    if (neighbour == currentChapter) return;
    PlayUISound("Page_slide");
    currentChapter = neighbour;
    if (step > 0) onSelectChapter.Raise(currentChapter);
    RaiseMissionSelected();
    if (step < 0) onSelectChapter.Raise(currentChapter);
    DispatchSelectionEvents();
}

void ChapterController::SelectMode(ModeType type) {
    PlayMode* mode = currentChapter ? currentChapter->SelectPlayMode(type) : nullptr;
    if (!mode) return;
    onSelectPlayMode.Raise(mode);
    RaiseMissionSelected();
    EventCenter::Dispatch(ConstKey::Event_OnSelectMode, mode);
    DispatchSelectedMission();
}

void ChapterController::SelectMission(Mission* mission) {
    PlayMode* mode = currentChapter ? currentChapter->currentMode : nullptr;
    if (!mode || !mode->SelectAMission(mission)) return;
    RaiseMissionSelected();
    DispatchSelectedMission();
}

void ChapterController::StepMission(int step, bool mayLeaveChapter) {
    PlayMode* mode = currentChapter ? currentChapter->currentMode : nullptr;
    if (!mode) return;
    Mission* mission = step > 0 ? mode->SelectNextMission() : mode->SelectPreviousMission();
    if (!mission && mayLeaveChapter) {
        currentChapter = ChapterAtOffset(step);
        mission = CurrentMission(*currentChapter);
    }
    if (!mission) return;
    RaiseMissionSelected();
    DispatchSelectedMission();
}

void ChapterController::OnChapterComplete() {
    if (!currentChapter) return;
    Chapter* completedChapter = currentChapter;
    currentChapter = GetNextChapter();
    EventCenter::Dispatch(ConstKey::Event_OnChapterComplete, currentChapter->index - 1);
    onChapterComplete.Raise(completedChapter);
}

} // namespace game
