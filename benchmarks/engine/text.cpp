// What texts cost: a number that counts in every frame, a paragraph, and the first look at a screen full of labels.
#include "engine/text/Text.h"
#include "benchmarks/Figure.h"
#include "engine/base/Static.h"
#include "engine/draw/Canvas.h"
#include "engine/object/Scene.h"
#include "engine/text/GlyphAtlas.h"

using namespace engine;

namespace {

Ref<Text> makeText(glm::vec2 size) {
    const Ref<SceneObject> canvas = SceneObject::make("canvas");
    canvas->add<Canvas>();
    const Ref<SceneObject> object = SceneObject::make("text", canvas);
    object->transform().makeRect();
    object->transform().setSizeDelta(size);
    return object->add<Text>();
}

void forgetAll() {
    Scene::clear();
    StaticState::resetAll();
}

void countingText(benchmark::State &state) {
    const Ref<Text> text = makeText({400, 80});
    int coins = 1'000'000;
    for (auto _ : state) {
        text->setText(std::to_string(coins += 1237));
        benchmark::DoNotOptimize(text->mesh().vertices.data());
    }
    forgetAll();
}
FIGURE(countingText, 0.02);

void wrappedParagraph(benchmark::State &state) {
    const Ref<Text> text = makeText({700, 600});
    std::string words;
    for (int i = 0; i < 20; ++i)
        words += "The <b>sheriff</b> rides into town at <color=#D1495B>sunset</color> and deals the cards. ";
    bool longer = false;
    for (auto _ : state) {
        text->setText(words + ((longer = !longer) ? "!" : ""));
        benchmark::DoNotOptimize(text->mesh().vertices.data());
    }
    forgetAll();
}
FIGURE(wrappedParagraph, 1);

void unchangedText(benchmark::State &state) {
    const Ref<Text> text = makeText({400, 80});
    for (auto _ : state) {
        text->setText("Howdy!");
        benchmark::DoNotOptimize(text->mesh().vertices.data());
    }
    forgetAll();
}
FIGURE(unchangedText, 0.001);

// Two fonts with all their letters, as they must be drawn before a first frame can show them.
void firstScreen(benchmark::State &state) {
    std::string letters;
    for (char letter = '!'; letter <= '~'; ++letter)
        letters += letter;
    for (auto _ : state) {
        for (const char *font : {"display", "body"}) {
            const Ref<Text> text = makeText({1800, 200});
            text->setMarkup(false);
            text->setFont(Font::named(font));
            text->setText(letters);
            benchmark::DoNotOptimize(text->mesh().vertices.data());
        }
        state.PauseTiming();
        forgetAll();
        state.ResumeTiming();
    }
}
FIGURE(firstScreen, 30);

} // namespace
