#pragma once

#include "engine/object/Component.h"
#include "ui/binding/TieInDataSource.h"

#include <vector>

class TickingTimer;
class TieInDispatcher;

// Shows one value of the data that the `TieInDispatcher` above it is given. Its object's name is the key, `_applyTo`
// says where on that object the value goes, and steps (see TieInPostProcess.h) can take the place of the key:
//
//     <object name="title"><Text/><TieInReceiver/></object>
//     <object name="level"><Text text="@LEVEL"/><TieInReceiver/></object>     the value goes into the "{0}" of the key
//     <object name="isNew"><Image sprite="ui/badge"/><TieInReceiver _applyTo="Enabled"/></object>
//     <object name="timeLeft">
//         <Text/><TieInReceiver _refreshRate="1" _postProcesses="DataSourceValue ends, TimeUntil, TimeToHuman"/>
//     </object>
//
// A missing key reads as the empty text, and is logged if the object shows. So is a value that doesn't fit; the object
// then stays as it was.
class TieInReceiver : public engine::Component {
    REGISTERED;

public:
    enum class ApplyTo {
        Text,           // letter for letter: the one for whatever players write
        TextColor,      // a colour
        ImageSource,    // a sprite, or a content as in Content.h
        ImageFill,      // 0 to 1
        ImageColor,     // a colour
        ImageURL,       // a web address
        Enabled,        // hides the object for false, 0, and texts that are empty, "false" or a number other than 1
        ButtonCallback, // adds a listener with every fill: not for cells that are pooled or refreshed
        ButtonInteractable,
        GroupAlpha,
        TrayFill,      // rows, type rows or a list of maps
        Teletype,      // with mark-up
        RichText,      // mark-up, a text object, or an expression as "x1,500": never what players write
        TemplateChild, // a template's path; it replaces all children
        Toggle,
        PolishingTextTween,
        MLDisplay,
        Swapper, // the parameters of a `SharedItemSwapper`
        Material,
        LayoutGroup, // a map: "_padding", "padding_left" and the other sides, "spacing"
        CurrencyDisplayMml,
        Scale,
        Rotation, // a map: "rotation_x", "rotation_y", "rotation_z"
        ITieInReceiver,
        Position,      // a map: "position_x", "position_y", "position_z"
        LayoutElement, // a map: "width_min", "width_preferred", "width_flexible", and the same for "height"
    };
    class PostProcess;

    TieInReceiver();
    ~TieInReceiver() override;

    // Only the first dispatcher counts. What it dispatched before is shown at once.
    void addListener(const engine::Ref<TieInDispatcher> &source);
    void run(const TieInDataSource &dataSource);
    void tick();
    void fill(const engine::Value &value);

    ApplyTo applyTo() const { return _applyTo; }
    const engine::Value &initialValue() const { return _initialValue; } // the last data source
    // What the data source has under a key, as far as this kind of receiver may trust it.
    engine::Value read(const TieInDataSource &dataSource, std::string_view key);
    // Why it can't work as it is authored; empty when it can.
    std::string problem() const;
    // The one that it names, or else the nearest above it.
    engine::Ref<TieInDispatcher> ownDispatcher() const;

    void created() override;
    void destroyed() override;

    engine::Ref<TieInDispatcher> dispatcher;

private:
    engine::Value process(engine::Value value);
    void reportIfEmpty(const std::string &key) const;
    void report(std::string message, std::string_view group) const;

    ApplyTo _applyTo = ApplyTo::Text;
    std::vector<PostProcess> _postProcesses;
    float _refreshRate = 0; // seconds
    std::string _datasourceKey;
    bool _listening = false;
    std::shared_ptr<TickingTimer> _timer;
    engine::Value _initialValue;
};
