#pragma once

#include "ui/rewards/MLDisplayBase.h"

class MarrowenMLLeaf;

namespace engine {
class Template;
}

// Shows a price or a reward as cells, one for each amount in it that isn't hidden. The cells become the children of its
// object, so a layout group stands beside it; the template "ui/rewardRow" has both:
//
//     <use template="ui/rewardRow" name="payout"><TieInReceiver _applyTo="MLDisplay"/></use>
//     _rewards->show(level->getMML("payout"), true);
class MLDisplay : public MLDisplayBase {
    REGISTERED;

public:
    using Callback = std::function<void()>;
    using Cell = engine::Ref<engine::SceneObject>;

    // What the root of a cell's template has; see `ChickletMLToken`.
    class IMLDisplayChicklet {
    public:
        virtual void setToken(const std::shared_ptr<MarrowenMLLeaf> &leaf) = 0;
        virtual double target() const = 0; // the amount shown
        virtual bool atobed() const = 0;   // whether it counts as flown
        // Flies its icons to where such things are counted.
        virtual void atob(Callback callback, Callback flowCompletedCallback, bool skipAnimation,
                          std::string_view customImage, float duration, bool disableOrigin, int maxIcons,
                          bool resetAtob) = 0;

    protected:
        ~IMLDisplayChicklet() = default;
    };

    // Another cell for the tokens that have all of these entries.
    struct Filter : engine::Registered {
        REGISTERED;

        struct Pair : engine::Registered {
            REGISTERED;

            std::string _key;
            std::string _value;
        };

        bool matches(const engine::ValueMap &token) const;

        engine::Ref<engine::Template> _templateOverride;
        std::vector<Pair> _pairs;
    };

    void show(const MarrowenML::ML &payout, bool clearChildren = true);
    void fillDisplay(const MarrowenML::ML &ml) override { show(ml, true); }
    void clear();
    // For a display with a `GridGroup`, right after `show`: chooses the rows in which the cells come out largest within
    // its object's parent, and no larger than they are authored.
    void fitGrid();
    // Flies all cells that haven't flown, at once. The callback comes when the last cell's flight ends; with nothing to
    // fly, in the next frame.
    void aToB(Callback callback, float duration, float increment = 0.1f, bool disableOrigin = true);

    const std::vector<Cell> &chicklets() const { return _chicklets; }
    void removeChicklet(const Cell &cell) { std::erase(_chicklets, cell); } // the cell stays
    engine::Ref<engine::Template> ChickletTemplateDefault() const;

private:
    MarrowenML::ML withGenericPowerups(const MarrowenML::ML &payout);
    void add(const MarrowenML::ML &payout);
    void addCell(const std::shared_ptr<MarrowenMLLeaf> &leaf);

    engine::Ref<engine::Template> _chickletTemplate; // by default "ui/rewardCell"
    std::vector<Filter> _filters;                    // the first that matches counts
    bool _disableSpriteOverrides = false;
    engine::Ref<engine::SceneObject> _emptyState; // shown while there is no cell; not a child of the display
    bool _createSummary = false;                  // can be authored, like the next, but no summary is ever made
    engine::Ref<engine::Template> _defaultSummaryChicklet;

    std::vector<Cell> _chicklets;
    bool _genericSetUp = false;
    MarrowenML::ML _finalML;
};
