/*
 * Lists the readers that the fuzzer can drive, all of one signature so that a byte of input can
 * choose among them by index.
 */
#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace vorlan {

using FuzzReader = void (*)(std::span<const uint8_t> bytes);

void CallAccounts(std::span<const uint8_t> bytes);
void TalkToRooms(std::span<const uint8_t> bytes);
void TalkToStrangers(std::span<const uint8_t> bytes);
void TalkToChat(std::span<const uint8_t> bytes);
void HearRooms(std::span<const uint8_t> bytes);
void HearChat(std::span<const uint8_t> bytes);

const std::vector<FuzzReader>& FuzzReaders();

}  // namespace vorlan
