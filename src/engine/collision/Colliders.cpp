/*
 * Keeps an entry with a shape for each collider and answers casts and overlaps from these stored
 * shapes. A switched-on collider is also listed in m_balls, for long casts, and in m_strips, for
 * short casts and overlaps; both only propose candidates by entry number, which exact shape tests
 * then decide. Entry numbers, ball places and strip covers must therefore change together, which
 * place, switchOff and renumber take care of. Colliders join before they are switched on, and
 * movements reach the queries through sync.
 */
#include "engine/collision/Colliders.h"

#include "engine/collision/Collider.h"

namespace eng {

namespace {

/// Layers are read as they are now, and what is being destroyed is no longer found.
bool counts(const Collider& collider, LayerMask layers)
{
    return layers.contains(collider.object().layer()) && !collider.isDying();
}

/// Keeps the nearest hits in order; the rest fall out at the end.
class NearestHits {
public:
    NearestHits(std::span<Hit> hits, float length)
        : m_hits(hits)
        , m_length(length)
    {
    }

    int count() const { return static_cast<int>(m_count); }
    const float& length() const { return m_length; } // no farther hit can enter any more

    // Inserts by distance. With room for two and hits at 3 and 7, a hit at 5 replaces the 7 and
    // length becomes 5; a hit at 9 would be dropped.
    void add(const Hit& hit)
    {
        size_t place = m_count;
        while (place > 0 && comesBefore(hit, m_hits[place - 1]))
            --place;
        if (place == m_hits.size())
            return;
        m_count = std::min(m_count + 1, m_hits.size());
        // Moves the farther hits back by one; in a full buffer this overwrites the last. Nothing
        // moves when the new hit goes to the end.
        std::move_backward(&m_hits[place], &m_hits[m_count - 1], &m_hits[m_count - 1] + 1);
        m_hits[place] = hit;
        // Only a full buffer may shorten the search, since until then a farther hit still has a
        // place.
        if (m_count == m_hits.size())
            m_length = m_hits.back().distance;
    }

private:
    static bool comesBefore(const Hit& a, const Hit& b)
    {
        // Equal distances are settled by id, so the result doesn't depend on the order in which
        // candidates are visited.
        return a.distance != b.distance ? a.distance < b.distance : a.collider->id() < b.collider->id();
    }

    std::span<Hit> m_hits;
    size_t m_count = 0;
    float m_length;
};

} // namespace

// --- the field

void Colliders::sync()
{
    // Only switched-on colliders have a ball. They keep it in place(), so the list doesn't change
    // while it is walked.
    for (const size_t number : m_balls.numbers())
        place(number);
}

void Colliders::place(size_t number)
{
    Entry& entry = m_entries[number];
    const Shape shape = entry.collider->place();
    // No cover means switched off until now: the collider needs a new ball, and its old shape must
    // not lead to the early return below.
    if (!entry.cover.x)
        entry.ball = m_balls.add(number);
    else if (shape == entry.shape)
        return; // most stand
    entry.shape = shape;
    m_balls.set(entry.ball, entry.shape.centre, entry.shape.reach);
    const Vec3 extents = entry.shape.extents();
    const Strips::Cover cover = Strips::coverOf(entry.shape.centre - extents, entry.shape.centre + extents);
    // A small movement often stays within the same strips; the ball above had to follow it all the
    // same.
    if (cover == entry.cover)
        return;
    m_strips.move(number, entry.cover, cover);
    entry.cover = cover;
}

void Colliders::join(Collider& collider)
{
    // Numbers must rise with ids. The last entry's id still counts after its collider has left.
    const bool isInOrder = m_entries.empty() || m_entries.back().id < collider.id();
    collider.m_number = m_entries.size();
    m_entries.push_back({{}, &collider, collider.id(), {}});
    m_balls.makeRoom(m_entries.size());
    m_strips.makeRoom(m_entries.size());
    // Gaps are tolerated until they outweigh the cost of rebuilding: with 200 entries, the 165th
    // triggers it.
    if (!isInOrder || m_gone > 64 + m_entries.size() / 2)
        renumber();
}

void Colliders::leave(Collider& collider)
{
    if (collider.m_number == Collider::NoNumber)
        return;
    // Must come first, as it finds the entry by the collider's number. The entry itself stays as a
    // gap, so the numbers of the others remain valid.
    switchOff(collider);
    m_entries[collider.m_number].collider = nullptr;
    collider.m_number = Collider::NoNumber;
    ++m_gone;
}

void Colliders::renumber()
{
    // Every number may change here, so the balls and strips that hold them are emptied and filled
    // again from the stored shapes and covers. No shape is recalculated: queries go on seeing the
    // state of the last sync.
    std::erase_if(m_entries, [](const Entry& entry) { return !entry.collider; });
    std::sort(m_entries.begin(), m_entries.end(), [](const Entry& a, const Entry& b) { return a.id < b.id; });
    m_gone = 0;
    m_strips.clear();
    m_strips.makeRoom(m_entries.size());
    m_balls = {};
    m_balls.makeRoom(m_entries.size());
    for (size_t i = 0; i < m_entries.size(); ++i) {
        if (m_entries[i].cover.x) {
            m_entries[i].ball = m_balls.add(i);
            m_balls.set(m_entries[i].ball, m_entries[i].shape.centre, m_entries[i].shape.reach);
        }
        m_entries[i].collider->m_number = i;
        m_strips.move(i, {}, m_entries[i].cover);
    }
}

void Colliders::switchOn(Collider& collider)
{
    // Placed at once, so queries find it before the next sync.
    place(collider.m_number);
}

void Colliders::switchOff(Collider& collider)
{
    Entry& entry = m_entries[collider.m_number];
    if (!entry.cover.x)
        return;
    m_strips.move(collider.m_number, entry.cover, {});
    // The last ball fills the freed place, so its entry must learn where it now lies. If the
    // removed ball was itself the last, this only rewrites its own entry.
    m_entries[m_balls.remove(entry.ball)].ball = entry.ball;
    entry.cover = {};
}

const Shape& Colliders::shapeOf(const Collider& collider) const
{
    return m_entries[collider.m_number].shape;
}

// --- casts

template <class Test>
int Colliders::cast(
    const Shape& moving, Vec3 direction, float length, LayerMask layers, std::span<Hit> hits, Test&& test)
{
    constexpr float Farthest = 1'000'000, Slack = 0.01f; // for rounding errors
    if (hits.empty())
        return 0;
    direction = normalise(direction);
    // Without a direction or a positive length, the way is 0 and only what touches at the start
    // can be hit. The upper limit keeps an infinite length out of the sums, where infinity times a
    // zero component would not be a number.
    NearestHits nearest(hits, direction == Vec3(0) || !(length > 0) ? 0 : std::min(length, Farthest));
    const auto visit = [&](size_t number) {
        const Entry& entry = m_entries[number];
        // The length passed on shrinks once the buffer is full, so later candidates can be refused
        // early. Layers are checked before adding, so a collider that doesn't count never shortens
        // it.
        const std::optional<Contact> contact = test(direction, nearest.length(), entry.shape);
        if (contact && counts(*entry.collider, layers))
            nearest.add({entry.collider, contact->point, contact->normal, contact->distance});
    };
    // A long way would span a large box of strips, most of it far from the way, so it asks all
    // balls instead. A way of 3 uses the strips, one of 5 the balls.
    constexpr float ShortWay = 4;
    const float way = nearest.length();
    if (way > ShortWay) {
        m_balls.along(moving.centre, direction, way, moving.reach + Slack, visit);
        return nearest.count();
    }
    // The box round the start and end, widened by the reach, holds the moving shape at every point
    // between.
    const Vec3 end = moving.centre + direction * way;
    const float reach = moving.reach + Slack;
    m_strips.within(glm::min(moving.centre, end) - reach, glm::max(moving.centre, end) + reach, visit);
    return nearest.count();
}

int Colliders::ray(const Ray& ray, float length, LayerMask layers, std::span<Hit> hits)
{
    // The sphere of radius 0 only serves to find candidates; enter() decides, with the direction
    // that cast has normalised.
    return cast(Shape::sphere(ray.origin, 0), ray.direction, length, layers, hits,
        [&](Vec3 direction, float farthest, const Shape& target) {
            return enter({ray.origin, direction}, farthest, target);
        });
}

bool Colliders::blocked(Vec3 from, Vec3 to, LayerMask layers)
{
    Hit nearest;
    // One place is enough: the first hit fills it, and from then on only nearer ones matter.
    return ray({from, to - from}, glm::distance(from, to), layers, {&nearest, 1}) > 0;
}

int Colliders::sweep(const Shape& moving, Vec3 direction, float length, LayerMask layers, std::span<Hit> hits)
{
    return cast(moving, direction, length, layers, hits, [&](Vec3 way, float farthest, const Shape& target) {
        return eng::sweep(moving, way, farthest, target);
    });
}

int Colliders::sweepSphere(
    Vec3 centre, float radius, Vec3 direction, float length, LayerMask layers, std::span<Hit> hits)
{
    return sweep(Shape::sphere(centre, radius), direction, length, layers, hits);
}

int Colliders::sweepCapsule(
    Vec3 a, Vec3 b, float radius, Vec3 direction, float length, LayerMask layers, std::span<Hit> hits)
{
    // A capsule is stored as its middle and half its line, so ends at 0 and 4 give the middle 2
    // and the half 2.
    return sweep(Shape::capsule((a + b) / 2.f, (b - a) / 2.f, radius), direction, length, layers, hits);
}

// --- overlaps

int Colliders::overlap(const Shape& shape, LayerMask layers, std::span<Collider*> found) const
{
    size_t count = 0;
    const Vec3 extents = shape.extents();
    m_strips.within(shape.centre - extents, shape.centre + extents, [&](size_t number) {
        const Entry& entry = m_entries[number];
        const Vec3 apart = entry.shape.centre - shape.centre;
        const float reach = shape.reach + entry.shape.reach;
        // A cheap test of the balls before the exact one: reaches of 1 and 2 can't meet at 4
        // apart, as 16 exceeds 9. Once the buffer is full, the remaining candidates are passed
        // over.
        if (count == found.size() || !(glm::dot(apart, apart) <= reach * reach))
            return;
        if (eng::overlap(shape, entry.shape) && counts(*entry.collider, layers))
            found[count++] = entry.collider;
    });
    return static_cast<int>(count);
}

int Colliders::overlapSphere(Vec3 centre, float radius, LayerMask layers, std::span<Collider*> found) const
{
    return overlap(Shape::sphere(centre, radius), layers, found);
}

int Colliders::overlapCapsule(
    Vec3 a, Vec3 b, float radius, LayerMask layers, std::span<Collider*> found) const
{
    return overlap(Shape::capsule((a + b) / 2.f, (b - a) / 2.f, radius), layers, found);
}

int Colliders::overlapBox(
    const Box& box, LayerMask layers, std::span<Collider*> found, const Quat& turn) const
{
    return overlap(Shape::box(box.centre, box.extents, turn), layers, found);
}

int Colliders::overlap(const Collider& volume, LayerMask layers, std::span<Collider*> found) const
{
    return overlap(volume.shape(), layers, found);
}

} // namespace eng
