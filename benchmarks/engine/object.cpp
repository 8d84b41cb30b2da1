// How fast screens are put together from their templates.
#include "benchmarks/Figure.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"

using namespace engine;

namespace {

// A card game deals dozens of such objects at once.
void templateOfAHundredObjects(benchmark::State &state) {
    std::string xml = R"(<object name="table">)";
    for (int i = 0; i < 33; ++i)
        xml += R"(<object name="card" size="180 252"><Image sprite="cards/cardFronts/raw/card_front"/>
                  <object name="rank" at="topLeft"><Image sprite="cards/rank7" colour="suitRed"/></object>
                  <object name="count"><Text text="7" size="30"/></object></object>)";
    const Ref<Template> table = Template::parse(xml + "</object>", "table.xml");
    for (auto _ : state) {
        const Ref<SceneObject> made = table->make();
        state.PauseTiming();
        made->destroy();
        Scene::destructions();
        state.ResumeTiming();
    }
    delete table.get();
}
FIGURE(templateOfAHundredObjects, 0.2);

} // namespace
