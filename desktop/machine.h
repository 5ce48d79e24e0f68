#pragma once

struct Device;

// Starts the Java machine of this process unless it runs, with an activity that takes itself for that device.
bool startMachine(const Device& device);
