#pragma once

// Looks for what loads well and still can't be right on a screen: a key without a text, and words that can't be
// translated (allowed below dev/). Call it before any template is loaded; it logs each as an error with its file.
void checkScreens();
