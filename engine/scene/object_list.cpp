/*
 * Keeps the objects in one vector whose first places may be empty. Taking one out of the front
 * half moves only the few before it and counts one more empty place. Indices count from the first
 * object in use, so Remove and Move add the empty places first.
 */
#include "engine/scene/object_list.h"

#include "engine/scene/scene_object.h"

#include <algorithm>

void ObjectList::push_back(Ref<SceneObject> object)
{
    // Checked only when the vector would have to grow. With 8 places full and 5 of them empty, the
    // 3 objects move down and nothing is allocated.
    if (objects.size() == objects.capacity() && unused > objects.size() / 2)
    {
        objects.erase(objects.begin(), objects.begin() + unused);
        unused = 0;
    }
    objects.push_back(std::move(object));
}

int ObjectList::IndexOf(const SceneObject& object) const
{
    // From both ends at once.
    for (int low = 0, high = int(size()) - 1; low <= high; ++low, --high)
    {
        if (begin()[low].Raw() == &object)
            return low;
        if (begin()[high].Raw() == &object)
            return high;
    }
    return -1;
}

bool ObjectList::Remove(const SceneObject& object)
{
    const int index = IndexOf(object);
    if (index < 0)
        return false;
    // The shorter side closes the gap.
    const auto first = objects.begin() + unused, place = first + index;
    Ref<SceneObject> removed = std::move(*place); // goes last, when the list is in order again
    if (size_t(index) < size() / 2)
    {
        // For index 2 of 10, two objects move up by one and the first place becomes empty.
        std::move_backward(first, place, place + 1);
        ++unused;
    }
    else
        objects.erase(place);
    return true;
}

void ObjectList::Move(int from, int to)
{
    const auto first = objects.begin() + unused;
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
}
