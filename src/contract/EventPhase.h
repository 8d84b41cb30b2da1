#pragma once

// How far a live event is, as the server says. One that is scheduled may have begun since.
namespace EventPhase {

enum Phase : int { Scheduled = 0, Running = 1, Testing = 3, Preview = 4 };

} // namespace EventPhase
