/*
 * Subscribes to the bootstrapper's failure event on creation; when it fires, the reason is written
 * into the label before the message object is switched on.
 */
#include "game/ui/start_failure_message.h"

#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/framework/game_framework_bootstrapper.h"

DESCRIBE(StartFailureMessage)
{
    c.Extends<Component>();
    c.Field("message", &StartFailureMessage::message);
    c.Field("reasonText", &StartFailureMessage::reasonText);
}

void StartFailureMessage::OnCreate()
{
    GameFrameworkBootstrapper::onStartFailed.Add(this, &StartFailureMessage::Tell);
}

void StartFailureMessage::Tell(const std::string& reason)
{
    reasonText->SetText(reason);
    message->SetActive(true);
}
