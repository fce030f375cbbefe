#pragma once

// The server that has newer figures than the program. Here it is the folder "Live" beside the accounts: what lies there
// is listed and sent. Whoever asks names his app, and finds his files below that name:
//     GET https://api.localhost/live/json/Dunmarrow              the list
//     GET https://api.localhost/live/json/Dunmarrow/values.json  a file
//     POST https://api.localhost/live/json/Dunmarrow             puts the form's file "upload" under its text "key"
namespace LiveFiles
{
inline constexpr const char* address = "https://api.localhost/live/json/";
}
