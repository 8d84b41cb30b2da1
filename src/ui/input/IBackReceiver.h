#pragma once

// What the phone's back key can go to. Of all that are shown, the one in front gets it.
struct IBackReceiver {
    virtual void processBackInput() = 0;
};
