#pragma once

// How a room asks one above it. It says what it wants to know, and whoever up there knows makes himself the active one:
//     class ICityMissions : public ActiveInterface<ICityMissions> { … };
//     ICityMissions::Active = this;
// There may be none, also again: he is it until another takes over, steps back, or he himself goes.
template <class Interface>
class ActiveInterface
{
public:
    static inline Interface* Active = nullptr;

protected:
    ActiveInterface() = default;
    virtual ~ActiveInterface()
    {
        if (Active == this)
            Active = nullptr;
    }
};
