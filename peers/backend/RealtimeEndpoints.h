#pragma once

class Backend;

// The way to a match: at random, or against a friend.
void AddRealtimeEndpoints(Backend& backend);
