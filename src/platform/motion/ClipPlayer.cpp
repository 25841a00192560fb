/*
 * Moves clips on in each step of a world and writes their values into transforms, published fields
 * and active flags. `Play` puts a clip on its layer, and `Begin` looks up the channels, which bind
 * tracks to components, then applies the first pose. From then on the runner's step leads through
 * `Advance` to `ApplyPose` and `CallUpTo`; at its end a clip loops, gives way to the next in the
 * queue or leaves the layer idle. Poses and calls may run code of other components that stops or
 * replaces the clip, so `Advance` checks for that after them.
 */
#include "platform/motion/ClipPlayer.h"

#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(ClipPlayer)

// Advances the clips of all players of a world. It runs before the tweens, so if a clip and a tween change the same
// value, the tween wins.
struct ClipRunner {
    std::vector<Ref<ClipPlayer>> players;

    void Step()
    {
        // A player that is enabled during the loop is appended and waits for the next step.
        // Appending may move the list's memory, so the loop goes by index.
        const size_t count = players.size();
        for (size_t i = 0; i < count; ++i)
            if (ClipPlayer* player = players[i].Get(); player && player->IsActiveAndEnabled()) player->Advance();
        // Players leave the list only here, so the indexes above stay good. One that was disabled
        // and enabled again before this point finds `m_isRegistered` still set and isn't added
        // twice.
        std::erase_if(players, [](const auto& player) {
            // A player that is disabled registers itself again in `OnEnable`.
            if (player) player->m_isRegistered = player->IsActiveAndEnabled();
            return !player || !player->m_isRegistered;
        });
    }
};

namespace {

const WorldValue<ClipRunner> s_runner;

constexpr int BeforeTweens = -1;
// The variable exists for its initializer, which adds the hook. The step's duration is ignored,
// since each layer measures the time by `Time::Now`.
[[maybe_unused]] const bool s_hooked =
    World::AddStepHook(StepPhase::Motion, [](World&, double) { s_runner->Step(); }, BeforeTweens);

constexpr double Rounding = 1e-6; // seconds: sixtieths of a second don't add up exactly
constexpr float FullWeight = 1;   // of a pose that isn't mixed with the values before the clip

// Reads the value of a key, which may be anything but a reference to an object or component.
class KeyReader : public ReferenceFinder {
public:
    Found FindReference(const JsonValue& path, TypeKey) override
    {
        // `ApplyKey` catches and logs this, so the clip's other tracks play on.
        throw JsonError(path, "a clip can't change a reference");
    }
};

// How many floats a field of this kind holds. With 0, `FindChannel` makes the field a `Steps`
// channel, whose values are read from the JSON and never mixed.
int NumberCount(PublishedKind kind)
{
    switch (kind) {
    case PublishedKind::Number:
        return 1;
    case PublishedKind::Vector2:
        return 2;
    case PublishedKind::Vector3:
        return 3;
    case PublishedKind::Vector4:
    case PublishedKind::Color:
        return 4;
    default:
        return 0;
    }
}

// Returns the Euler angles of the same rotation that are nearest to `goal`, so that a cross-fade takes the shortest
// way. Every rotation can be written in two ways, and with any multiple of 360 degrees added to each angle.
Vector4 NearestAngles(Vector4 angles, Vector4 goal)
{
    const auto addCircles = [&](Vector4 all) { return all + 360.0f * glm::round((goal - all) / 360.0f); };
    const Vector4 one = addCircles(angles);
    // The second way to write the rotation: (180, 180, 180) becomes (0, 360, 360), which for a
    // goal of 0 ends as (0, 0, 0).
    const Vector4 other = addCircles({180 - angles.x, angles.y + 180, angles.z + 180, 0});
    return glm::distance(other, goal) < glm::distance(one, goal) ? other : one;
}

} // namespace

// ---- playing ----

PlayingClip ClipPlayer::Play(const ClipRef& clip, float crossFade)
{
    if (!clip || !IsEnabled() || !GetObject().IsActive()) return {};
    Layer& layer = FindOrAddLayer(clip);
    layer.queue.clear();
    // Kept in a local, because the first pose may switch on a component that calls `Play` itself
    // and raises `m_lastId`. The handle must still name this start.
    const uint32_t id = ++m_lastId;
    Begin(layer, clip, crossFade, id);
    return PlayingClip(*this, id);
}

PlayingClip ClipPlayer::PlayNext(const ClipRef& clip, float crossFade)
{
    if (!clip) return {};
    Layer& layer = FindOrAddLayer(clip);
    // An idle layer has nothing to wait for. After `OnDisable` all layers are idle, so a disabled
    // player also comes here and gets an empty handle from `Play`.
    if (!layer.clip) return Play(clip, crossFade);
    layer.queue.push_back({clip, crossFade, ++m_lastId});
    return PlayingClip(*this, m_lastId);
}

void ClipPlayer::Begin(Layer& layer, const ClipRef& clip, float crossFade, uint32_t id)
{
    layer.clip = clip;
    layer.id = id;
    layer.time = 0;
    layer.lastAdvanced = Time::Now();
    layer.fadedFor = 0;
    layer.crossFade = crossFade;
    layer.nextCall = 0;
    // Must come before the pose, since the channels record here the values that a cross-fade
    // starts from.
    FindChannels(*clip, layer.channels);
    // Weight 0 holds back numbers only: `Active` and `Steps` channels ignore the weight and take
    // their first key now, even in a cross-fade.
    ApplyPose(layer, crossFade > 0 ? 0.0f : FullWeight); // a cross-fade begins with the values as they are
}

void ClipPlayer::Stop(const ClipRef& clip)
{
    for (const auto& layer : m_layers)
        if (clip && layer->clip == clip) {
            // The layer keeps its id, so a check by id has to look at `clip` as well.
            layer->clip = nullptr;
            layer->queue.clear();
        }
}

void ClipPlayer::Stop()
{
    for (const auto& layer : m_layers) {
        layer->clip = nullptr;
        layer->queue.clear();
    }
}

bool ClipPlayer::IsPlaying() const
{
    return std::ranges::any_of(m_layers, [](const auto& layer) { return layer->clip != nullptr; });
}

bool ClipPlayer::IsPlaying(const ClipRef& clip) const { return FindLayer(clip) != nullptr; }

bool ClipPlayer::IsPlaying(uint32_t id) const
{
    for (const auto& layer : m_layers) {
        if (layer->clip && layer->id == id) return true;
        for (const QueuedClip& queued : layer->queue)
            if (queued.id == id) return true;
    }
    return false;
}

float ClipPlayer::GetTime(const ClipRef& clip) const
{
    const Layer* layer = FindLayer(clip);
    return layer ? static_cast<float>(layer->time) : 0;
}

void ClipPlayer::SetTime(const ClipRef& clip, float seconds)
{
    auto* layer = const_cast<Layer*>(FindLayer(clip));
    if (!layer) return;
    layer->time = seconds;
    layer->nextCall = 0;
    // Skips the calls before the new time, but not one exactly at it: with calls at 0.2 and 0.3, a
    // jump to 0.3 leaves the second to be made by the next `Advance`.
    while (layer->nextCall < clip->calls.size() && clip->calls[layer->nextCall].time < seconds)
        ++layer->nextCall;
    ApplyPose(*layer, FullWeight);
}

void ClipPlayer::Sample(const ClipRef& clip, float seconds)
{
    if (!clip) return;
    std::vector<Channel> channels = std::move(m_sampleChannels); // reuses its memory: some callers sample every frame
    FindChannels(*clip, channels);
    // The channels are fresh, with `lastKey` at -1, so switches and steps are applied in every
    // `Sample`. A nested `Sample`, from a component that this pose switches on, can't disturb the
    // list, which is out of the member meanwhile.
    ApplyPose(channels, seconds, FullWeight);
    m_sampleChannels = std::move(channels);
}

void ClipPlayer::OnEnable()
{
    if (!std::exchange(m_isRegistered, true)) s_runner->players.push_back(this);
    if (m_playAtOnce) Play();
}

// Empties the layers, but the player stays in the runner's list until the end of the runner's next
// step.
void ClipPlayer::OnDisable() { Stop(); }

ClipPlayer::ClipRef ClipPlayer::LoadClip(std::string_view name)
{
    const ClipRef clip = Clip::Load(name);
    if (!clip) Debug::LogError("there is no clip " + std::string(name));
    return clip;
}

ClipPlayer::Settings& ClipPlayer::FindOrAddSettings(const ClipRef& clip)
{
    // Clips are compared by pointer, which suffices because `Clip::Load` returns the same one each
    // time. The result lies in a vector, so don't hold it while another clip's settings may be
    // added.
    const auto known = std::ranges::find(m_settings, clip, &Settings::clip);
    return known != m_settings.end() ? *known : m_settings.emplace_back(Settings{clip});
}

ClipPlayer::Layer& ClipPlayer::FindOrAddLayer(const ClipRef& clip)
{
    const int index = FindOrAddSettings(clip).layer;
    // Keeps the layers sorted by index. `Advance` goes through them in this order, so the highest
    // writes last and wins. An insertion moves only the pointers: a `Layer&` held by a caller
    // stays valid.
    const auto found = std::ranges::lower_bound(m_layers, index, {}, [](const auto& layer) { return layer->index; });
    if (found != m_layers.end() && (*found)->index == index) return **found;
    Layer& added = **m_layers.insert(found, std::make_unique<Layer>());
    added.index = index;
    return added;
}

const ClipPlayer::Layer* ClipPlayer::FindLayer(const ClipRef& clip) const
{
    // Without the test for null, a null clip would match any idle layer.
    for (const auto& layer : m_layers)
        if (clip && layer->clip == clip) return layer.get();
    return nullptr;
}

// ---- advancing ----

void ClipPlayer::Advance()
{
    // A pose or call may insert a layer, so this goes by index. If that shifts a layer back into
    // the loop's way, `lastAdvanced` keeps its time from being counted twice.
    for (size_t i = 0; i < m_layers.size(); ++i)
        if (m_layers[i]->clip) Advance(*m_layers[i]);
    if (IsActiveAndEnabled()) OnClipsAdvanced();
}

void ClipPlayer::Advance(Layer& layer)
{
    // A copy, since the layer may drop the clip below while its length and calls are still needed.
    const ClipRef clip = layer.clip;
    const uint32_t id = layer.id;
    const double speed = FindOrAddSettings(clip).speed;
    const double passed = Time::Now() - std::exchange(layer.lastAdvanced, Time::Now());
    layer.time += passed * speed;
    // The fade runs by the world's clock, whatever the clip's speed.
    layer.fadedFor += passed;

    // At speed 0 or below a clip never ends. `Rounding` lets a clip of 0.5 seconds end in the step
    // whose sum comes to 0.49999999.
    const bool ends = speed > 0 && layer.time + Rounding >= clip->length;
    const double beyondEnd = ends ? std::max(layer.time - clip->length, 0.0) : 0;
    // A queued clip ends the looping, but only when the present pass is over.
    const bool startsAgain = ends && clip->loops && layer.queue.empty();
    // With a length of 1, a time of 2.3 is 1.3 beyond the end and goes on at 0.3. Without a loop
    // the time stops at the length, so the last pose is met exactly.
    if (ends) layer.time = startsAgain ? std::fmod(beyondEnd, clip->length) : clip->length;
    // Never true for a `crossFade` of 0, so the division below is only made with a positive one.
    const bool isFading = layer.fadedFor + Rounding < layer.crossFade;
    ApplyPose(layer, isFading ? static_cast<float>(layer.fadedFor / layer.crossFade) : FullWeight);

    // The pose may switch objects on or off, whose components may have stopped the clip or begun another.
    if (!layer.clip || layer.id != id) return;
    // `CallUpTo` makes the calls that are due. It returns false if one of them has stopped the clip or begun another.
    if (speed == 0 || !CallUpTo(layer, ends ? clip->length : layer.time) || !ends) return;
    // The calls up to the end are made by now. Those from 0 to the new time belong to this step
    // too.
    if (startsAgain) {
        layer.nextCall = 0;
        CallUpTo(layer, layer.time);
    } else if (layer.queue.empty()) {
        layer.clip = nullptr;
    } else {
        // Taken out before `Begin`, whose pose may call `Play` and clear the queue.
        const QueuedClip next = std::move(layer.queue.front());
        layer.queue.erase(layer.queue.begin());
        Begin(layer, next.clip, next.crossFade, next.id);
        layer.lastAdvanced -= beyondEnd; // the next clip begins at the end of this one, not of the frame
    }
}

void ClipPlayer::ApplyPose(Layer& layer, float weight)
{
    const ClipRef clip = layer.clip; // keeps the clip, to whose tracks the channels point
    const uint32_t id = layer.id;
    // Moves the channels out of the layer: another clip may begin meanwhile, and fills the layer's list with its own.
    std::vector<Channel> channels = std::move(layer.channels);
    ApplyPose(channels, static_cast<float>(layer.time), weight);
    // Another id means that a new start has filled the list, which must not be overwritten.
    if (layer.id == id) layer.channels = std::move(channels);
}

bool ClipPlayer::CallUpTo(Layer& layer, double time)
{
    const ClipRef clip = layer.clip;
    const uint32_t id = layer.id;
    while (layer.nextCall < clip->calls.size() && clip->calls[layer.nextCall].time <= time + Rounding) {
        // The index moves on before the call, so that an operation that uses `SetTime` has the
        // last word on `nextCall`.
        Call(clip->calls[layer.nextCall++]);
        if (layer.id != id || !layer.clip) return false;
    }
    return true;
}

void ClipPlayer::Call(const ClipCall& call)
{
    const SceneObject* object = call.object.empty() ? &GetObject() : GetObject().Find(call.object);
    // The first component that accepts the operation ends the search.
    if (object)
        for (const auto& component : object->Components())
            if (component->CallOperation(call.operation)) return;
    Debug::LogError("a clip calls " + call.operation + ", which " + (object ? object->GetName() : call.object) +
                        " doesn't have",
                    &GetObject());
}

void ClipPlayer::FindChannels(const Clip& clip, std::vector<Channel>& channels) const
{
    channels.clear();
    // A track that finds no target is logged and left out, and the others still play. The channels
    // point into `clip.tracks`, so the clip must outlive their use.
    for (const ClipTrack& track : clip.tracks)
        if (Channel channel{}; FindChannel(track, channel))
            channels.push_back(std::move(channel));
        else
            Debug::LogError("clip " + clip.name + ": " + GetObject().GetName() + " has no " +
                                (track.object.empty() ? "" : track.object + ".") + track.field +
                                ", or its value is of another kind",
                            &GetObject());
}

bool ClipPlayer::FindChannel(const ClipTrack& track, Channel& channel) const
{
    const SceneObject* object = track.object.empty() ? &GetObject() : GetObject().Find(track.object);
    if (!object) return false;
    channel.track = &track;
    // Published fields come before the transform: a component's own field named "scale" hides the
    // object's scale. The first field found decides, even if its size doesn't fit.
    for (const auto& component : object->Components())
        if (track.component.empty() || component->GetType().name == track.component)
            if (const PublishedField* field = component->GetType().FindField(track.field)) {
                const int numbers = NumberCount(field->kind);
                channel.kind = numbers > 0 ? Channel::Numbers : Channel::Steps; // `Steps` jump from key to key
                channel.field = field;
                channel.component = component.get();
                if (numbers == 0) return true;
                channel.from = GetValue(channel);
                // The numbers must lie within the field: ".a" is first 3, count 1, which fits a
                // colour of 4 but not a vector of 3.
                return track.count > 0 && track.first + track.count <= numbers;
            }

    channel.component = object->GetTransform();
    if (track.field == "active") {
        channel.kind = Channel::Active;
        return track.count == 1;
    }
    if (track.field == "position")
        channel.kind = Channel::Position;
    else if (track.field == "rotation")
        channel.kind = Channel::Rotation;
    else if (track.field == "scale")
        channel.kind = Channel::Scale;
    else
        return false;
    channel.from = GetValue(channel);
    // From 350 degrees to a first key of 10, the fade starts at -10 and turns by 20 degrees, not
    // 340. Needs at least one key.
    if (channel.kind == Channel::Rotation) channel.from = NearestAngles(channel.from, track.keys.front().value);
    return track.count > 0 && track.first + track.count <= 3;
}

void ClipPlayer::ApplyPose(std::vector<Channel>& channels, float time, float weight)
{
    for (Channel& channel : channels) {
        // The component may have been destroyed since the clip began.
        if (!channel.component) continue;
        const std::vector<Key<Vector4>>& keys = channel.track->keys;
        if (channel.kind != Channel::Active && channel.kind != Channel::Steps) {
            const Vector4 value = ValueAt(keys, time);
            SetValue(channel, weight < 1 ? Lerp(channel.from, value, weight) : value);
            continue;
        }
        // Finds the last key that is due. Before the first key's time, that is already key 0.
        int key = 0;
        while (key + 1 < static_cast<int>(keys.size()) && keys[key + 1].time <= time + Rounding)
            ++key;
        // Writes only when the key changes, so between keys other code may set the value and keep
        // it.
        if (std::exchange(channel.lastKey, key) != key) ApplyKey(channel, key);
    }
}

Vector4 ClipPlayer::GetValue(const Channel& channel)
{
    Vector4 all(0);
    const Transform& transform = channel.component->GetTransform();
    if (channel.kind == Channel::Position)
        all = Vector4(transform.GetLocalPosition(), 0);
    else if (channel.kind == Channel::Rotation)
        all = Vector4(transform.GetLocalEulerAngles(), 0);
    else if (channel.kind == Channel::Scale)
        all = Vector4(transform.GetLocalScale(), 0);
    else
        std::copy_n(static_cast<const float*>(channel.field->address(*channel.component)),
                    NumberCount(channel.field->kind), &all.x);

    Vector4 animated(0); // only the numbers that the track sets
    // Packs the numbers to the front, as in the keys: for ".a" the alpha lands in `animated[0]`.
    // The bound of 4 is needed because `FindChannel` calls this before it checks the range.
    for (int i = 0; i < channel.track->count && channel.track->first + i < 4; ++i)
        animated[i] = all[channel.track->first + i];
    return animated;
}

void ClipPlayer::SetValue(const Channel& channel, Vector4 value)
{
    const ClipTrack& track = *channel.track;
    Transform& transform = channel.component->GetTransform();
    // Starts from the present vector, so a track of "position.y" leaves x and z to whatever else
    // moves them.
    const auto withValue = [&](Vector3 all) {
        for (int i = 0; i < track.count; ++i)
            all[track.first + i] = value[i];
        return all;
    };
    if (channel.kind == Channel::Position)
        transform.SetLocalPosition(withValue(transform.GetLocalPosition()));
    else if (channel.kind == Channel::Rotation)
        transform.SetLocalEulerAngles(Vector3(value)); // a track never sets one angle alone
    else if (channel.kind == Channel::Scale)
        transform.SetLocalScale(withValue(transform.GetLocalScale()));
    else
        std::copy_n(&value.x, track.count,
                    static_cast<float*>(channel.field->address(*channel.component)) + track.first);
}

void ClipPlayer::ApplyKey(const Channel& channel, size_t key)
{
    if (channel.kind == Channel::Active) {
        channel.component->GetObject().SetActive(channel.track->keys[key].value.x != 0);
        return;
    }
    // The text is parsed anew whenever the key is applied, so a value that doesn't suit the field
    // shows up only here.
    try {
        KeyReader reader;
        channel.field->read(reader, channel.track->values[key], channel.field->address(*channel.component));
    } catch (const JsonError& error) {
        Debug::LogError("a clip can't set " + channel.track->field + ": " + error.what(),
                        &channel.component->GetObject());
    }
}
