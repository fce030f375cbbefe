#pragma once

#include "tools/sounds/wave.h"

#include <string_view>

double Pitch(std::string_view note); // "Eb4", "C#6"; A4 is 440

// The band. Each plays one note, softly.
Wave Marimba(double pitch, double seconds = 0.5);
Wave Vibraphone(double pitch, double seconds);
Wave Piano(double pitch, double seconds); // an electric one
Wave Bass(double pitch, double seconds);
Wave Horn(double pitch, double seconds, double brightness = 1);
Wave Brush(double seconds, double brightness = 1); // on a snare drum

// Things.
Wave Whoosh(double seconds, double from, double to, double width = 1); // air that is moved, by a panel or a card
Wave Paper(double seconds);
Wave Coin(double pitch);
Wave Thud(double pitch, double seconds); // wood, leather, a fist on a table

// Notes of a line, one after the other: "G4 Bb4 D5 - | . C5" where "-" holds the note before it, "." is silence and "|"
// is for the eye. Off-beats come late, as they do in jazz: swing is their place between the beats, 0.5 is even.
struct Line
{
    const char* notes;
    double step; // seconds a word
    double swing = 0.5;
};
using Instrument = std::function<Wave(double pitch, double seconds)>;
void Play(Track& track, const Line& line, const Instrument& instrument, double at = 0, double volume = 1,
          double side = 0);

// The city's music goes on beside whatever is played in its houses. So nobody there keeps time: he only tries his
// notes.
struct Tried
{
    double at;
    const char* note;
    double seconds;
};
void Try(Track& track, std::initializer_list<Tried> notes, const Instrument& instrument, double volume = 1,
         double side = 0);
