#pragma once

class MonoModal;

// For a dialog that ends with another one, such as its payout: it leaves the screen now, and closes when that one does.
// Otherwise it would show again while the other leaves. Whoever waits for its end so waits for both.
void giveWay(MonoModal &dialog, MonoModal &last);
