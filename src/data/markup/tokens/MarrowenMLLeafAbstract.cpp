/*
 * Creates an object of the class that the map names and passes payment and listening on to it. The
 * constructor settles once whether there is an object, and without one the methods here do
 * nothing.
 */
#include "data/markup/tokens/MarrowenMLLeafAbstract.h"

#include "engine/object/ClassInfo.h"

using namespace engine;

MarrowenMLLeafAbstract::MarrowenMLLeafAbstract(const ValueMap &data, const Scope &scope)
    : MarrowenMLLeafCondition(data, scope) {
    // Constructing some classes does things, and tables must not reach those.
    const ClassInfo *kind = ClassInfo::find(text("class"));
    if (!kind || !kind->is(ClassInfo::of<MLAbstractInterface>()))
        return;
    // Kept in a local because make receives a pointer into the list.
    const ValueList arguments = data["construct"].list();
    _mlInterface = std::dynamic_pointer_cast<MLAbstractInterface>(kind->make(0, {arguments.begin(), arguments.size()}));
}

void MarrowenMLLeafAbstract::pay() {
    if (_mlInterface)
        _mlInterface->pay();
}

void MarrowenMLLeafAbstract::addEventListeners() {
    if (!_mlInterface || _listening)
        return;
    _listening = true;
    _mlInterface->addEventListeners([this] { sendProgress(); });
}

void MarrowenMLLeafAbstract::removeEventListeners() {
    // The flag is only set when there is an object, so the pointer needs no test.
    if (_listening)
        _mlInterface->removeEventListeners();
    _listening = false;
}
