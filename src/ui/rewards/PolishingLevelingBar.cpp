/*
 * Shows a value as a fill, a level and a text, all worked out from a table of level starts. setXP
 * puts a value there at once, while tweenTo hands over to BarTween, which moves through one
 * segment per level and ends in setXP with the exact target. On the way the tween writes the bar's
 * own _xp and _fill, so a new run continues from what is on screen. A followed level expression,
 * if there is one, overrides the level that the table gives.
 */
#include "ui/rewards/PolishingLevelingBar.h"

#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "ui/text/RichTextExtensions.h"

#include <cmath>

using namespace engine;

namespace {

// How far the value is on the way from one start to the next, from 0 to 1; all the way when either is missing.
float share(int value, std::optional<int> from, std::optional<int> to) {
    // The last test also keeps the division below from a zero span. For 175 between 100 and 250
    // the result is 75 / 150 = 0.5.
    if (!from || !to || *to <= *from)
        return 1;
    return float(std::clamp((double(value) - *from) / (double(*to) - *from), 0.0, 1.0));
}

// The reverse of share, rounded down: half the way from 100 to 250 gives 175. The difference is
// taken in doubles, so it can't overflow an int.
int between(int from, int to, double part) {
    return convert::toInt32(from + std::floor(part * (double(to) - from)));
}

std::string dollars(int cents) {
    return "$" + convert::decimals(cents / 100.0, 2);
}

} // namespace

REGISTER(PolishingLevelingBar, Component) {
    field("_typeTableName", &PolishingLevelingBar::_typeTableName);
    field("_typeTableXPColumn", &PolishingLevelingBar::_typeTableXPColumn);
    field("_typeTableLevelColumn", &PolishingLevelingBar::_typeTableLevelColumn);
    field("_marrowenMLProgress", &PolishingLevelingBar::_marrowenMLProgress);
    field("_marrowenMLCurrentLevel", &PolishingLevelingBar::_marrowenMLCurrentLevel);
    field("_foreground", &PolishingLevelingBar::_foreground);
    field("_levelTextPro", &PolishingLevelingBar::_levelTextPro);
    field("_internalTextPro", &PolishingLevelingBar::_internalTextPro);
    field("_internalDisplay", &PolishingLevelingBar::_internalDisplay);
    field("_tweenSpeed", &PolishingLevelingBar::_tweenSpeed);
}

void PolishingLevelingBar::created() {
    listen(_barTween.onLevelChange, [this](int level) { setLevelText(level); });
    // The level expression comes first, because the setXP at the end of this method already
    // depends on it.
    if (!_marrowenMLCurrentLevel.ml().empty()) {
        _mmlLevel.follow(_marrowenMLCurrentLevel.render(), this, [this] {
            // At rest, the fill and the target follow the new level too.
            _barTween.isRunning() ? setLevelText(level()) : setXP(_xp);
        });
    }
    if (!_marrowenMLProgress.ml().empty()) {
        _mml.follow(_marrowenMLProgress.render(), this, [this] { tweenTo(convert::toInt32(_mml->progress())); });
        // The first value appears without a tween; later changes go through tweenTo.
        setXP(convert::toInt32(_mml->progress()));
    }
}

// --- The table ---

std::shared_ptr<TypeTable> PolishingLevelingBar::levels() const {
    const auto table = TypeSelect::Select(_typeTableName);
    // An empty table stands in for a missing one, so callers need no null test.
    return table ? table : std::make_shared<TypeTable>(_typeTableName, ValueMap());
}

// Picks the highest id among the rows whose start is not above the value, whatever the order of
// the rows. With starts 0, 100 and 250 for ids 1 to 3, 175 gives row 2 and 250 gives row 3. Below
// the first start the result is null.
std::shared_ptr<TypeRow> PolishingLevelingBar::rowReachedWith(int xp) const {
    const auto table = levels();
    std::shared_ptr<TypeRow> reached;
    for (const auto &row : *table)
        if (row->getInt(_typeTableXPColumn) <= xp && (!reached || row->id() > reached->id()))
            reached = row;
    return reached;
}

int PolishingLevelingBar::maxLevel() const {
    return int(levels()->max(_typeTableLevelColumn));
}

int PolishingLevelingBar::xpToLevel(int xp) const {
    const auto row = rowReachedWith(xp);
    return row ? row->getInt(_typeTableLevelColumn) : 0;
}

float PolishingLevelingBar::xpToLevelProgress(int xp) const {
    const auto row = rowReachedWith(xp);
    return share(xp, row ? row->getInt(_typeTableXPColumn) : 0, xpNeededForNextLevel(xp));
}

// Looks the level up as a row id, not in _typeTableLevelColumn.
std::optional<int> PolishingLevelingBar::xpNeededForLevel(int level) const {
    const auto row = levels()->row(level);
    return row ? std::optional(row->getInt(_typeTableXPColumn)) : std::nullopt;
}

std::optional<int> PolishingLevelingBar::xpNeededForNextLevel(int xp) const {
    const auto row = rowReachedWith(xp);
    // Ids have to follow one another from 1: a gap looks like the top level, with no next start.
    return xpNeededForLevel(row ? row->id() + 1 : 1);
}

// --- What is shown ---

void PolishingLevelingBar::setXP(int xp) {
    // A tween left running would overwrite the new value with its next step.
    _barTween.dispose();
    _xp = xp;
    setLevelText(level());
    if (_mmlLevel) {
        const int level = convert::toInt32(_mmlLevel->progress());
        // Measured against the level that the expression names, even if the value alone would
        // reach another.
        setFill(share(xp, xpNeededForLevel(level), xpNeededForLevel(level + 1)));
        setInternalText(xp, xpNeededForLevel(level + 1));
    } else {
        setFill(xpToLevelProgress(xp));
        setInternalText(xp, xpNeededForNextLevel(xp));
    }
}

PolishingLevelingBar::BarTween &PolishingLevelingBar::tweenTo(int xp) {
    _barTween.run(_xp, xp);
    return _barTween;
}

void PolishingLevelingBar::setFill(float amount) {
    _fill = amount;
    if (_foreground)
        _foreground->setFillAmount(amount);
}

void PolishingLevelingBar::setLevelText(int level) {
    if (_levelTextPro)
        RichTextExtensions::SetTextProperties(_levelTextPro, _mmlLevel ? convert::toText(_mmlLevel->progress())
                                                                       : Helpers::Grouped(level));
}

// Without a target the value is at the top.
void PolishingLevelingBar::setInternalText(int value, std::optional<int> target) {
    if (!_internalTextPro)
        return;
    std::string text;
    // The percentage comes from the value's own level; the target only decides whether there is
    // one to show.
    if (_internalDisplay == InternalDisplay::Percent)
        text = target ? convert::decimals(double(xpToLevelProgress(value)) * 100, 2) + "%" : "100%";
    else if (_internalDisplay == InternalDisplay::Currency)
        text = dollars(value) + (target ? "/" + dollars(*target) : "");
    else
        text = Helpers::Grouped(value) + (target ? "/" + Helpers::Grouped(*target) : "");
    RichTextExtensions::SetTextProperties(_internalTextPro, text);
}

// --- The way from one value to another ---

PolishingLevelingBar::BarTween &PolishingLevelingBar::BarTween::setOnComplete(std::function<void()> callback) {
    _callback = std::move(callback);
    return *this;
}

// With starts 0, 100, 250 and 500, a run from 175 to 300 goes from level 2 to 3: the fill moves
// from 0.5 to 1, restarts at 0 and stops at 50 / 250 = 0.2.
void PolishingLevelingBar::BarTween::run(int xpStart, int xpEnd) {
    _xpStart = xpStart;
    _xpEnd = xpEnd;
    _levelCurrent = _levelStart = _bar.xpToLevel(xpStart);
    _levelEnd = _bar.xpToLevel(xpEnd);
    // Ends the previous run and sets the fill from which the first segment reads its start.
    _bar.setXP(xpStart);
    nextSegment();
}

void PolishingLevelingBar::BarTween::nextSegment() {
    _levelCurrentXPMin = _bar.levelMinXP(_levelCurrent);
    _levelNextXPMin = _bar.levelMinXP(_levelCurrent + 1);
    if (_levelCurrent == _bar.maxLevel() && _levelEnd >= _levelCurrent)
        return countAtTop();
    const auto read = [this] { return double(_bar._fill); };
    const auto write = [this](double fill) {
        _bar.setFill(float(fill));
        // On the way down from the top level there is no next start to reckon with, so the fill
        // moves while the value waits.
        if (!_levelNextXPMin)
            return;
        _bar._xp = between(_levelCurrentXPMin.value_or(0), *_levelNextXPMin, fill);
        _bar.setInternalText(_bar._xp, _levelNextXPMin);
    };
    const bool isLast = _levelCurrent == _levelEnd;
    // A segment that isn't the last runs to the edge of its level: full when climbing, empty when
    // falling.
    const float to = isLast ? _bar.xpToLevelProgress(_xpEnd) : _levelCurrent < _levelEnd ? 1.0f : 0.0f;
    _tween = tween(&_bar, read, write, double(to), _bar._tweenSpeed);
    _tween.onComplete(&_bar, [this, isLast] { isLast ? finish() : stepLevel(); });
}

void PolishingLevelingBar::BarTween::countAtTop() {
    // A run that began on this level counts from its own start; one that climbed here counts from
    // where the level begins.
    const int from = _levelStart == _levelCurrent ? _xpStart : _levelCurrentXPMin.value_or(0);
    const auto read = [] { return 0.0; };
    const auto write = [this, from](double part) {
        _bar._xp = between(from, _xpEnd, part);
        // The value is its own target, so both numbers rise together, as in "300/300".
        _bar.setInternalText(_bar._xp, _bar._xp);
    };
    _bar.setFill(1);
    _tween = tween(&_bar, read, write, 1, _bar._tweenSpeed).ease(Ease::Linear).onComplete(&_bar, [this] { finish(); });
}

void PolishingLevelingBar::BarTween::stepLevel() {
    const bool climbs = _levelCurrent < _levelEnd;
    // The next segment reads its start from this fill: empty after a climb, full after a fall.
    _bar.setFill(climbs ? 0 : 1);
    const int level = _levelCurrent += climbs ? 1 : -1;
    nextSegment();
    onLevelChange.raise(level); // last, since a listener may begin another run
}

void PolishingLevelingBar::BarTween::finish() {
    _bar.setXP(_xpEnd);
    // Called through a copy, since the callback may itself replace _callback. It is not cleared,
    // so later runs call it as well.
    if (const auto callback = _callback)
        callback();
}
