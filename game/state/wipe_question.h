#pragma once

// Developers are asked before their game is gone, here and at the back end.
void AskToWipeGame();
