#include "ui/lists/LazyFiller.h"

#include "engine/input/Input.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/ui/ScrollView.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/lists/ScrollToChicklet.h"

#include <deque>
#include <map>
#include <set>

using namespace engine;

REGISTER(MonoTray::HolderUpdate, Component) {}

namespace {

// The cells in a list's window, and where they are.
class SeenCells {
public:
    explicit SeenCells(MonoTray &tray) : _view(tray.object().componentAbove<ScrollView>()) {
        if (!_view)
            return;
        const Rect window = _view->viewport()->transform().rect();
        for (const MonoTray::Item item : tray.cellParent().rawChildren())
            if (const float height = item->transform().rect().height;
                height > 0 && std::abs(heightOf(*item) - window.centre().y) < (window.height + height) / 2)
                _cells.emplace_back(item, heightOf(*item));
    }

    // The first of them in place of any other.
    MonoTray::Item orFirst(const MonoTray::Item &item) {
        forgetGone();
        const bool isSeen = std::ranges::any_of(_cells, [&](const Cell &cell) { return cell.first == item; });
        return isSeen ? _cells.front().first : item;
    }

    // Scrolls so that the one under the finger, or else the first, is where it was.
    void putBack() {
        forgetGone();
        if (_cells.empty())
            return;
        const auto touched =
            std::ranges::find_if(_cells, [](const Cell &cell) { return Input::isPointerOver(*cell.first); });
        const auto &[item, height] = touched == _cells.end() ? _cells.front() : *touched;
        _view->keepPlace(height - heightOf(*item));
    }

private:
    using Cell = std::pair<MonoTray::Item, float>;

    void forgetGone() {
        std::erase_if(_cells, [](const Cell &cell) { return !cell.first; });
    }
    float heightOf(const SceneObject &item) const { return centreWithin(item, *_view->viewport()).y; }

    Ref<ScrollView> _view;
    std::vector<Cell> _cells;
};

} // namespace

// Lives for as long as a filler, the wait for the first block, or the marker at the end of the list refers to it.
class MonoTray::LazyFiller::Queue : public std::enable_shared_from_this<Queue> {
public:
    void addCells(std::size_t count);
    void addBlock();
    void follow(const DataSources &rows, std::string_view key);

    std::deque<TieInDataSource> _dataSources;
    std::size_t _blockSize = 30;
    std::size_t _perFrame = SIZE_MAX;
    Ref<MonoTray> _tray;
    Ref<Template> _template;
    bool _clear = false;
    bool _queueEmpty = false;
    std::optional<int> _clears; // the tray's, from `fill` on
    Event<Item> OnChickletRendered;

private:
    bool isCalledOff() const { return !_tray || (_clears && *_clears != _tray->_clears); }
    Item addCell(const TieInDataSource &dataSource, int index = -1);
    void addPartOfBlock();
    void placeMarker();

    std::size_t _restOfBlock = 0;
    Item _holder;
};

MonoTray::LazyFiller::LazyFiller(const Ref<MonoTray> &tray, int blockSize) : _queue(std::make_shared<Queue>()) {
    _queue->_tray = tray;
    _queue->_blockSize = std::size_t(std::max(1, blockSize));
    _queue->_template = tray->ChickletTemplateDefault;
}

MonoTray::LazyFiller &MonoTray::LazyFiller::usingChicklet(const Ref<Template> &cellTemplate) {
    _queue->_template = cellTemplate;
    return *this;
}

MonoTray::LazyFiller &MonoTray::LazyFiller::clear() {
    _queue->_clear = true;
    return *this;
}

MonoTray::LazyFiller &MonoTray::LazyFiller::perFrame(int cells) {
    _queue->_perFrame = std::size_t(std::max(1, cells));
    return *this;
}

void MonoTray::LazyFiller::addDataSource(const TieInDataSource &dataSource) {
    _queue->_dataSources.push_back(dataSource);
    _queue->_queueEmpty = false;
}

void MonoTray::LazyFiller::fill() {
    MonoTray &tray = *_queue->_tray;
    const int number = tray.beginFill();
    if (_queue->_clear) {
        tray.scrollToStart();
        tray.clear();
    }
    _queue->_clears = tray._clears;
    nextFrame([queue = _queue, number] {
        queue->addBlock();
        if (queue->_tray)
            queue->_tray->endFill(number);
    });
}

void MonoTray::LazyFiller::addRemainingQueue() {
    _queue->addCells(_queue->_dataSources.size());
}

void MonoTray::LazyFiller::follow(const DataSources &rows, std::string_view key) {
    _queue->follow(rows, key);
}

bool MonoTray::LazyFiller::queueEmpty() const {
    return _queue->_queueEmpty;
}

Event<MonoTray::Item> &MonoTray::LazyFiller::OnChickletRendered() {
    return _queue->OnChickletRendered;
}

void MonoTray::LazyFiller::Queue::addBlock() {
    if (_restOfBlock > 0)
        return;
    _restOfBlock = _blockSize;
    addPartOfBlock();
}

void MonoTray::LazyFiller::Queue::addPartOfBlock() {
    const std::size_t count = std::min(_restOfBlock, _perFrame);
    addCells(count);
    _restOfBlock = _queueEmpty ? 0 : _restOfBlock - count;
    if (_restOfBlock > 0)
        nextFrame([queue = shared_from_this()] { queue->addPartOfBlock(); });
}

void MonoTray::LazyFiller::Queue::addCells(std::size_t count) {
    for (; count > 0 && !_dataSources.empty() && !isCalledOff(); --count) {
        const TieInDataSource dataSource = _dataSources.front();
        _dataSources.pop_front();
        if (const Item item = addCell(dataSource))
            OnChickletRendered.raise(item);
    }
    if (isCalledOff())
        _dataSources.clear();
    _queueEmpty = _dataSources.empty();
    if (!_queueEmpty)
        placeMarker();
    else if (_holder)
        _holder->destroy();
}

MonoTray::Item MonoTray::LazyFiller::Queue::addCell(const TieInDataSource &dataSource, int index) {
    return _template ? _tray->addChicklet(_tray->make(_template), index, true, dataSource)
                     : _tray->addDefaultChicklet(dataSource);
}

void MonoTray::LazyFiller::Queue::follow(const DataSources &rows, std::string_view key) {
    if (isCalledOff())
        return;
    std::map<std::string, Item> cells;
    for (const Item item : _tray->cellParent().rawChildren())
        if (const auto dispatcher = item->component<TieInDispatcher>(); dispatcher && dispatcher->lastDataSource())
            cells[dispatcher->lastDataSource()->getString(key)] = item;

    SeenCells seen(*_tray);
    std::set<std::string> staying;
    for (const TieInDataSource &row : rows)
        staying.insert(row.getString(key));
    for (const auto &[id, item] : cells)
        if (!staying.contains(id)) {
            _tray->remove(item);
            item->destroy();
        }

    // From the end, so that each new row finds the cell that it comes before. Without one it waits with the others.
    std::set<std::string> waiting;
    for (const TieInDataSource &row : std::exchange(_dataSources, {}))
        waiting.insert(row.getString(key));
    Item next;
    for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
        const std::string id = row->getString(key);
        if (const auto cell = cells.find(id); cell != cells.end())
            next = cell->second;
        else if (!next || waiting.contains(id))
            _dataSources.push_front(*row);
        else if (const Item item = addCell(*row, int(seen.orFirst(next)->siblingIndex())))
            OnChickletRendered.raise(next = item);
    }
    addCells(0);
    seen.putBack();
}

void MonoTray::LazyFiller::Queue::placeMarker() {
    if (_holder)
        return _holder->toFront();
    _holder = SceneObject::make("endOfList");
    _holder->transform().makeRect();
    _holder->add<HolderUpdate>()->callback = [queue = shared_from_this()] { queue->addBlock(); };
    _tray->addChicklet(_holder);
}

// --- The marker ---

namespace {

// While a dialog grows from nothing, all of its list lies on the screen; so the list's own units are asked too.
bool isNearWindow(const SceneObject &marker) {
    const auto view = marker.componentAbove<ScrollView>();
    if (!view)
        return true;
    const Rect window = view->viewport()->transform().rect();
    const glm::vec2 way = glm::abs(centreWithin(marker, *view->viewport()) - window.centre());
    return way.x <= window.width * 1.5f && way.y <= window.height * 1.5f;
}

bool isOnScreen(const SceneObject &marker) {
    const Transform &screen = CanvasManager::GetLayer(CanvasManager::Layer::UI)->transform();
    return screen.containsScreenPoint(marker.transform().worldPosition());
}

} // namespace

void MonoTray::HolderUpdate::update() {
    if (callback && isNearWindow(object()) && isOnScreen(object()))
        callback();
}
