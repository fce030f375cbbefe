#pragma once

// Gold that the player has earned at the offer wall and not taken yet. It is shown, and his at the tap.
void ClaimOfferwallGold();
