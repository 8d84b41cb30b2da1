#pragma once

#include "engine/draw/Image.h"

// What an image was last asked to show. Pictures arrive in any order, and after their image has gone: only the one that
// was wished for last is shown.
class PictureWish {
public:
    // Earlier wishes of the image end.
    explicit PictureWish(const engine::Ref<engine::Image> &image);

    const engine::Ref<engine::Image> &image() const { return _image; }
    bool holds() const;

private:
    engine::Ref<engine::Image> _image;
    unsigned _number;
};
