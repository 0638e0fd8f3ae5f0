#pragma once

#include "sim/content/MatchRequest.h"

#include <string>

struct Options {
    vorlan::sim::MatchRequest Request;
    std::string Content;  // a folder of authored files; the pack when empty
    int Ticks = 60 * 60 * 10;
    int Rollback = 0;  // ticks predicted wrongly before each one that counts
    int Restore = 0;   // ticks from one restored snapshot to the next
    bool RandomInput = false;
    bool Follow = false;    // print what the fighters do and what their bots think
    std::string Checksums;  // a file
    int Dump = 0;           // a tick
    int Report = 0;         // how many matches
    int Pairings = 0;       // how many duels of each two fighters
    int Threads = 1;        // that share the pairings
};

Options ReadOptions(int count, char** arguments);  // --help ends the program
