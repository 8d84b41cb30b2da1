#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Image;
}

// A puzzle on a page of the book: its picture and name once it was completed, before that its silhouette, and a
// question mark while it isn't offered.
class ChickletPuzzleBook : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource d) override;

private:
    engine::Ref<engine::Image> _puzzleImage;
};

// A puzzle that has just been completed. Its receivers show all there is to show.
class ChickletPuzzleCompleted : public MonoChicklet {
    REGISTERED;
};
