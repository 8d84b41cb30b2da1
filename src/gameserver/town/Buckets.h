#pragma once

namespace gameserver {

class Command;

// Puts the player into one bucket of each A/B test that is open to the player and not yet joined, and lists it in the
// personal "bucket_joins". The buckets get players by their "weight"; one player always draws the same.
void joinBucketTests(const Command &command);

} // namespace gameserver
