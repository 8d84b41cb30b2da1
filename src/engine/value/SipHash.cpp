/*
 * Hashes a text with a keyed SipHash: whole 8-byte words go into the state first, then a last word
 * with the rest and the length. A default-made hash draws its own secret, so its results compare
 * only with those of the same object or its copies.
 */
#include "engine/value/SipHash.h"

#include <bit>
#include <cstring>
#include <random>

namespace engine {

namespace {

struct State {
    std::uint64_t a, b, c, d;

    void mix(int rounds) {
        while (rounds--) {
            a += b;
            c += d;
            b = std::rotl(b, 13) ^ a;
            d = std::rotl(d, 16) ^ c;
            a = std::rotl(a, 32) + d;
            c += b;
            b = std::rotl(b, 17) ^ c;
            d = std::rotl(d, 21) ^ a;
            c = std::rotl(c, 32);
        }
    }
    void take(std::uint64_t word) {
        d ^= word;
        mix(2);
        a ^= word;
    }
};

std::uint64_t newSecret() {
    std::random_device chance;
    return std::uint64_t(chance()) << 32 | chance();
}

} // namespace

SipHash::SipHash() : SipHash(newSecret(), newSecret()) {}

std::uint64_t SipHash::operator()(std::string_view text) const {
    State state{_first ^ 0x736F6D6570736575, _second ^ 0x646F72616E646F6D, _first ^ 0x6C7967656E657261,
                _second ^ 0x7465646279746573};
    // The top byte holds the length modulo 256, so texts differing only in zero bytes at the end
    // still differ here.
    std::uint64_t word = 0, last = std::uint64_t(text.size()) << 56;
    for (; text.size() >= sizeof word; text.remove_prefix(sizeof word)) {
        std::memcpy(&word, text.data(), sizeof word);
        state.take(word);
    }
    // At most 7 bytes are left: "abc" gives 0x0300000000636261. Without the unsigned cast, a
    // negative char would overwrite the higher bytes.
    for (std::size_t i = 0; i < text.size(); ++i)
        last |= std::uint64_t(std::uint8_t(text[i])) << 8 * i;
    state.take(last);
    state.c ^= 0xFF;
    state.mix(4);
    return state.a ^ state.b ^ state.c ^ state.d;
}

} // namespace engine
