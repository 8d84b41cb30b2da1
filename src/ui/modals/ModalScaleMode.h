#pragma once

// How large a dialog is on a big screen: as the build has it for all, three quarters, or as it was authored.
enum class ModalScaleMode { Default, Scale75, ScaleNone };
