#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include <CLI/CLI.hpp>

#include "engine/services/Application.h"
#include "tools/src/pack/Packer.h"
#include "tools/src/shared/HoldBack.h"

int main(int count, char** arguments) {
    CLI::App app("Packs what has changed in content/, and checks it", "tools/pack");
    app.set_help_flag("--help", "Show this help and exit");
    std::vector<std::string> heldBackTags;
    std::string reducedPackageFolder = "build/held-back";
    app.add_option("--without", heldBackTags,
                   "Also write a package without the files that have these tags, to test downloads. "
                   "tools/src/pack/Tags.cpp lists the tags")
        ->type_name("TAG,TAG")
        ->delimiter(',');
    app.add_option("--into", reducedPackageFolder, "Folder for that package")
        ->type_name("DIR")
        ->transform(engine::Application::AbsolutePath)
        ->capture_default_str();
    CLI11_PARSE(app, count, arguments);
    engine::Application::EnterProjectRoot({});
    try {
        // content/proving/ extends content/ and is checked together with it, so it is only packed if content/
        // has no faults.
        int status = pack::Packer({"content"}, "build/package").Run();
        if (!status && !heldBackTags.empty())
            pack::HoldBack("build/package", heldBackTags, reducedPackageFolder);
        return status ? status : pack::Packer({"content", "content/proving"}, "build/proving").Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "content: %s\n", error.what());
        return 1;
    }
}
