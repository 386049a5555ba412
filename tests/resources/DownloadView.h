// A `DownloadUI` with all its parts.
#pragma once

#include "engine/scene/World.h"
#include "game/resources/DownloadUI.h"

inline engine::Ref<game::DownloadUI> MakeDownloadView() {
    auto view = engine::Create("Download")->Add<game::DownloadUI>();
    auto part = [&](const char* name) { return Create(name, view->object); };
    view->progressTextGO = part("Numbers");
    view->now = part("Now")->Add<engine::Text>();
    view->total = part("Total")->Add<engine::Text>();
    view->errorText = part("Error")->Add<engine::Text>();
    view->progress = part("Bar")->Add<engine::Image>();
    return view;
}
