#pragma once

#include "engine/object/SceneObject.h"

// A shower of spinning pieces that falls across the whole screen, row after row. Its pieces go with it, and it goes
// with their parent:
//
//     SharedConfetti::Make(_holder, {"confetti/confetti_red", "confetti/confetti_star"}, 0.5f, 4, 8, 12, -1, 0.5f);
class SharedConfetti : public engine::Component {
    REGISTERED;

public:
    // The pieces lie in the parent and fall from its upper left corner on, so it should cover the screen; without one
    // they lie on the layer UI. A row sets off every `delay` seconds and falls for `speed` seconds, `loops` times or
    // with -1 for ever. Mind the names: `imageColumns` counts the rows, and `imageRows` the pieces of a row. A
    // `scaleFactor` of -1 leaves the size of all pieces to chance.
    static engine::Ref<SharedConfetti> Make(const engine::Ref<engine::SceneObject> &parent,
                                            std::vector<std::string> imageSources, float delay, float speed,
                                            int imageColumns, int imageRows, int loops, float scaleFactor);

    void update() override;
    void destroyed() override;

private:
    void makeRows();
    void makePiece(float x, int row, float height);

    engine::Ref<engine::SceneObject> _parent;
    std::vector<std::string> _imageSources;
    float _delay = 0;
    float _speed = 0;
    int _imagesAcross = 0;
    int _imagesDown = 0; // pairs of rows
    int _loops = 0;
    float _scaleFactor = 1;
    std::vector<engine::Ref<engine::SceneObject>> _pieces;
};
