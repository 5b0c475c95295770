#include "engine/scene/Template.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/TemplateReader.hpp"

KV_RECORD(Template, Asset)

static const AssetLoader<Template> loader({".xml"}, [](const Bytes& file, const std::string& path) {
    TemplateReader reader(path, AsText(file));
    const auto roots = reader.Finish();
    for (const std::string& fault : reader.Faults()) Log::Error(fault);
    if (roots.size() == 1) {
        auto made = Ptr<Template>::Make(*roots[0]);
        made->faults = int(reader.Faults().size());
        return made;
    }
    for (SceneObject* root : roots) root->DestroyNow();   // a scene
    return Ptr<Template>();
});

Template::~Template() {
    // At once, because its components hold other templates that may be unused now. Nothing ever ran in them.
    const size_t before = Object::KilledCount();
    root.DestroyNow();
    Object::FreeKilled(before);
}
