#pragma once

#include "assets/painter/drawing.h"
#include "assets/painter/work.h"

// Many small pictures that fly. A line of assets/particles.txt is that of the picture with these words added;
// after a comma stands by how much a value varies, after ">" what it becomes in the course of a life:
//   most=90 (at a time), lasts=0.1 (seconds; for ever unless given), life=1.4,0.4, angle=90,12, speed=90,30,
//   area=120,10 (width and height to each side), pull=0,-12 (to the right and up), from=34,14 and to=6
//   (size), spin=0,180>360 (degrees), fade=1>0, blend=add radius=150,20>6 and round=60,30 (degrees a second):
//   circles its source in place of flying on
void addParticles(std::vector<Job>& jobs, const std::string& version, const std::filesystem::path& assets,
                  const Look& look, const Texts& texts);
