#pragma once

namespace stage {

class Words;

// Sets what the player does in the phone's photo gallery: a photo's size, or "cancelled", "broken" or "denied".
void setGallery(Words &words);

} // namespace stage
