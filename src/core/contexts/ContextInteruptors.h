#pragma once

#include "core/states/MonoStateMachine.h"

// Lets others take over a screen context that has nothing to do, one at a time, once its queue is through.
class ContextInteruptors : public MonoStateMachine {
    REGISTERED;

public:
    class Interuptor {
    public:
        virtual ~Interuptor() = default;

        virtual bool shouldInterupt() = 0;
        virtual void handle(std::function<void()> callback) = 0;
        // Between these two it may ask for the screen.
        virtual void on() = 0;
        virtual void off() = 0;

        void setInteruptor(std::function<void(Interuptor &)> callback) { _interuptor = std::move(callback); }

    protected:
        void interupt() { _interuptor(*this); }

    private:
        std::function<void(Interuptor &)> _interuptor;
    };

    void onCreation() override;

protected:
    virtual void registerInteruptors() {}
    void addInteruptor(std::shared_ptr<Interuptor> interuptor);

private:
    struct StateQueueInProgress;
    struct StateIdle;
    struct StateInterupted;

    void interupted(Interuptor &interuptor);

    std::vector<std::shared_ptr<Interuptor>> _interuptors;
};
