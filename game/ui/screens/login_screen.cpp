/*
 * Asks ServerService in each frame whether the user is logged in, and sets the text and the
 * progress sign by the answer, so that a change back is seen too.
 */
#include "game/ui/screens/login_screen.h"

#include "engine/scene/scene_object.h"
#include "game/backend/server_service.h"
#include "game/ui/texts/loc_struct.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(LoginScreen)
{
    c.Extends<Component>();
    c.Field("stateText", &LoginScreen::stateText);
    c.Field("signingInText", &LoginScreen::signingInText);
    c.Field("signedInText", &LoginScreen::signedInText);
    c.Field("progress", &LoginScreen::progress);
}

void LoginScreen::OnUpdate()
{
    const bool isSignedIn = ServerService::UserLoggedIn();
    // Neither this label nor progress is checked, so both must be assigned.
    stateText->SetAssignedLocID(isSignedIn ? signedInText : signingInText);
    progress->SetActive(!isSignedIn);
}
