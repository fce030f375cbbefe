/*
 * Steps the game's language by number or sets it outright. Both steps end in ChangeLanguage, which
 * switches first and then saves the choice.
 */
#include "game/ui/loc_notifier.h"

#include "engine/core/value_types.h"
#include "game/ui/loc_manager.h"

DESCRIBE(LocNotifier)
{
    c.Extends<Component>();
    c.Operation("ChangeToNextLanguage", &LocNotifier::ChangeToNextLanguage);
    c.Operation("ChangeToPreviousLanguage", &LocNotifier::ChangeToPreviousLanguage);
    c.Operation("ChangeLanguage", &LocNotifier::ChangeLanguage);
}

void LocNotifier::ChangeToNextLanguage()
{
    // No range check here: LocLanguageFromNumber gets the number even when it lies past an end.
    ChangeLanguage(int(LocManager::CurrentLanguage()) + 1);
}

void LocNotifier::ChangeToPreviousLanguage()
{
    ChangeLanguage(int(LocManager::CurrentLanguage()) - 1);
}

void LocNotifier::ChangeLanguage(int language)
{
    LocManager::SetLanguage(LocLanguageFromNumber(language));
    LocManager::SaveLanguageSelection();
}
