#pragma once

struct Device;

// Starts the Java machine that runs in this process, with an activity that takes itself for that device.
bool startMachine(const Device& device);
