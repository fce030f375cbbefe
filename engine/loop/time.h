#pragma once

#include <cstdint>

// The one clock of the program. The frame loop moves it; nothing else reads the system's.
namespace Time
{
float Delta();         // length of this frame in game time
float UnscaledDelta(); // and in real time
double Now();          // game time since the start, in seconds
double Unscaled();     // real time since the start
double SinceStart();   // the same by the system's clock, which goes on within a frame: to measure how long work takes
int Frame();

// A slow machine shows a picture only after several frames.
int FramesToCome();   // after this one, until it does
float PictureDelta(); // real time since the last picture, in the frame before the next one; 0 in all others

float Scale();
void SetScale(float scale); // 1 is normal speed, 0 stands still

int TargetFrameRate(); // frames a second that the program aims at
void SetTargetFrameRate(int framesPerSecond);

float FixedStep(); // length of a fixed step, also readable in ordinary frames

// The device's clock, in the ticks of a DateTime.
std::int64_t DeviceUtc();
void SetDeviceUtc(std::int64_t ticks); // a test's or a headless run's own clock: it goes on from there with real time
void FollowGame(std::int64_t ticks);   // from there on it passes as fast as the game, and stands still with it
bool FollowsGame();
std::int64_t SystemLocal(); // whatever clock the game has: for the names of files

// For the frame loop.
void Reset();
void FollowSystemClock();
bool FollowsSystemClock(); // else a test's or a headless run's own clock counts
void Advance(double realSeconds, int framesToCome);
} // namespace Time
