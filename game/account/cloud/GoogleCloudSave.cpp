#include "game/account/cloud/GoogleCloudSave.h"

#include "game/core/StillToCome.h"

namespace game {

void GoogleCloudSave::UploadData2Cloud(bool) { StillToCome(); }
bool GoogleCloudSave::IsTipCloudSave() { return StillToCome(), false; }
void GoogleCloudSave::CheckNeedPop() { StillToCome(); }
GoogleCloudSave::Figures GoogleCloudSave::GetHunterPlayerSomeDataFromJson() { return StillToCome(), Figures(); }
bool GoogleCloudSave::CloudData2Local() { return StillToCome(), false; }
void GoogleCloudSave::KeepLocal() { StillToCome(); }

void DownLoadCloudNode::Run() {
    StillToCome();
    OnNodeFail();
}

} // namespace game
