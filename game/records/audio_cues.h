#pragma once

// Fired so that something is heard. A cue's name says what has happened.

// Money
struct Au_AddSoftCurrency // any currency came in
{
};
struct Au_RemoveSoftCurrency
{
};
struct Au_RemoveHardCurrency
{
};
struct Au_RemoveUpgradeCurrency // roses
{
};

// An icon sets off for its counter.
struct Au_AddSoftCurrencyTick
{
};
struct Au_AddHardCurrency
{
};
struct Au_AddCapoCurrency
{
};
struct Au_AddStoreCurrency
{
};
struct Au_AddWeaponHittingHud
{
};
