// A `DownloadUI` with all its parts.
#pragma once

#include "engine/scene/World.h"
#include "game/resources/DownloadUI.h"

inline engine::Ref<game::DownloadUI> MakeDownloadView() {
    auto view = engine::Create("Download")->Add<game::DownloadUI>();
    auto addChild = [&](const char* name) { return Create(name, view->object); };
    view->progressTextGO = addChild("Numbers");
    view->now = addChild("Now")->Add<engine::Text>();
    view->total = addChild("Total")->Add<engine::Text>();
    view->errorText = addChild("Error")->Add<engine::Text>();
    view->progress = addChild("Bar")->Add<engine::Image>();
    return view;
}
