/*
 * Turns a cell's text or list into tokens and evaluates them together. Parsing follows lookups and
 * nested lists and flattens them into one list of leaves; a plain number or a circle fixes the
 * result instead. The leaves are given the expression's scope, where its player, factor and
 * rounding are kept. Merging adds to a similar token, or else appends a new one.
 */
#include "data/markup/MarrowenMLNode.h"

#include "core/contexts/Game.h"
#include "data/markup/CircleGuard.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "data/player/User.h"
#include "data/tables/ValueLookup.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"

#include <limits>

using namespace engine;

namespace {

// A cell of -1 gets neither a forced result nor tokens, so it is always affordable.
constexpr int noForcedResult = -1;

std::optional<int> wholeNumber(std::string_view text) {
    using Limits = std::numeric_limits<int>;
    // The parsed number can be wider than an int. 3000000000 is refused here instead of being cut
    // to some other number.
    const auto number = convert::parseInteger(text);
    return number && *number >= Limits::min() && *number <= Limits::max() ? std::optional(int(*number)) : std::nullopt;
}

} // namespace

MarrowenMLNode::MarrowenMLNode(const Value &ml, int funcLevel, const Who &who, const ValueList &vars)
    : _scope(std::make_shared<Scope>(
          Scope{.who = who ? who : Game::PreferredMe(), .funcLevel = funcLevel, .vars = vars, .node = this})) {
    if (const auto number = wholeNumber(ml.text())) {
        if (*number != noForcedResult)
            _forceResult = number;
    } else if (!parse(ml.isList() ? ml : json::decode(ml.text()))) {
        // A circle ends the parsing halfway. The tokens read until then are dropped, and 0 makes
        // the expression unaffordable.
        _tokens.clear();
        _forceResult = 0;
    }
}

MarrowenMLNode::~MarrowenMLNode() {
    // The scope is shared and can outlive this expression, so its pointer back must not dangle.
    _scope->node = nullptr;
}

bool MarrowenMLNode::parse(const Value &tokens) {
    return CircleGuard::run(tokens, [&] {
        for (const Value &element : tokens.list()) {
            // A lookup may yield JSON text, which is decoded into one token or a whole list of
            // them.
            Value token = ValueLookup::Lookup(element);
            if (token.isText())
                token = json::decode(token.text());
            // The nested result needs no check: a circle found in there passes through as an
            // exception, up to the outermost step.
            if (token.isList())
                parse(token);
            else if (token.isMap())
                if (auto leaf = MarrowenMLLeaf::Make(token.map(), _scope))
                    _tokens.push_back(std::move(leaf));
        }
    });
}

// Evaluating may create rows, and whoever hears of it may merge more tokens into this expression: no iterators here.
bool MarrowenMLNode::canAfford() {
    if (_forceResult)
        return *_forceResult == 1;
    // The size is read anew in each round, so tokens merged in meanwhile are asked too. The
    // reference is to the token and not to its place in the vector, so it survives when the vector
    // grows.
    for (std::size_t i = 0; i < _tokens.size(); ++i)
        if (MarrowenML &token = *_tokens[i]; token.isActive() && !token.canAfford())
            return false;
    return true;
}

double MarrowenMLNode::progress() {
    if (_forceResult)
        return *_forceResult;
    double sum = 0;
    // Inactive tokens are asked as well, unlike in `canAfford`.
    for (std::size_t i = 0; i < _tokens.size(); ++i)
        sum += _tokens[i]->progress();
    return sum;
}

double MarrowenMLNode::target() {
    double sum = 0;
    for (std::size_t i = 0; i < _tokens.size(); ++i)
        sum += _tokens[i]->target();
    return sum;
}

double MarrowenMLNode::relativeOffset() {
    double sum = 0;
    for (std::size_t i = 0; i < _tokens.size(); ++i)
        sum += _tokens[i]->relativeOffset();
    return sum;
}

void MarrowenMLNode::charge() {
    // `tokens` gives a separate list, so merging during a charge can't disturb the loop. Which
    // tokens are active is settled before the first is charged.
    for (const ML &token : tokens())
        token->charge();
}

void MarrowenMLNode::pay() {
    for (const ML &token : tokens())
        token->pay();
}

std::vector<MarrowenML::ML> MarrowenMLNode::tokens() {
    std::vector<ML> active;
    active.reserve(_tokens.size());
    // Holds a copy of the pointer, since the vector may move its elements while `isActive` runs.
    for (std::size_t i = 0; i < _tokens.size(); ++i)
        if (const ML token = _tokens[i]; token->isActive())
            active.push_back(token);
    return active;
}

void MarrowenMLNode::merge(const ML &with) {
    if (const auto node = std::dynamic_pointer_cast<MarrowenMLNode>(with)) {
        // Taken one by one, so that each token can find a similar one here. Inactive tokens are
        // left behind.
        for (const ML &token : node->tokens())
            merge(token);
        return;
    }
    for (const ML &token : tokens())
        if (token->isSimilarTo(with)) {
            token->merge(with);
            return;
        }
    // A copy: what is added to it here must not change the expression that it came from.
    const auto leaf = std::dynamic_pointer_cast<MarrowenMLLeaf>(with);
    _tokens.push_back(leaf ? leaf->copy() : with);
    // A newcomer to an expression that already reports must begin to report too.
    if (_events && !_eventsTemporarilyOff)
        _tokens.back()->activateEvents(eventFrequency());
}

Value MarrowenMLNode::asArray() {
    ValueList list;
    for (const ML &token : tokens())
        list.add(token->asArray());
    return list;
}

void MarrowenMLNode::addEventListeners() {
    for (std::size_t i = 0; i < _tokens.size(); ++i)
        _tokens[i]->addEventListeners();
}

void MarrowenMLNode::removeEventListeners() {
    for (std::size_t i = 0; i < _tokens.size(); ++i)
        _tokens[i]->removeEventListeners();
}

void MarrowenMLNode::dispose() {
    // The base removes the listeners of all tokens through the virtual call. Each token is then
    // disposed itself, so that it can't be activated again.
    MarrowenML::dispose();
    for (std::size_t i = 0; i < _tokens.size(); ++i)
        _tokens[i]->dispose();
}
