#pragma once

#include "platform/motion/Clip.h"
#include "platform/objects/Component.h"
#include "platform/objects/Sequence.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

class ClipPlayer;

// A handle for a clip that was started, or that is queued by `ClipPlayer::PlayNext`. A sequence can wait for its end:
//
//     co_await m_animation->Play("tile_raise");
class PlayingClip {
public:
    PlayingClip() = default;
    PlayingClip(const ClipPlayer& player, uint32_t id) : m_player(const_cast<ClipPlayer*>(&player)), m_id(id) {}
    // Also true while the clip is queued. False once it is over, stopped or replaced.
    bool IsPlaying() const;

private:
    Ref<ClipPlayer> m_player;
    uint32_t m_id = 0; // the player gives each start of a clip another id
};

// Plays clips, which animate its object and the objects below. Each clip belongs to a layer, at first to layer 0. A
// layer plays one clip at a time. If clips of several layers change the same value, the highest layer wins. Values stay
// as they are when a clip ends.
//
//     {"type": "ClipPlayer", "m_clip": "clip:tile_spin", "m_playAtOnce": true}
class ClipPlayer : public Component {
public:
    using ClipRef = std::shared_ptr<const Clip>;

    // Plays the clip from its beginning, instead of what plays or is queued on its layer. The objects take the clip's
    // first pose at once, or, with `crossFade`, pass from their present pose to the clip's within that many seconds.
    // Does nothing without a clip or on an inactive object.
    PlayingClip Play(const ClipRef& clip, float crossFade = 0);
    PlayingClip Play(std::string_view name, float crossFade = 0) { return Play(LoadClip(name), crossFade); }
    // Plays the clip that the template names.
    PlayingClip Play() { return Play(m_clip); }
    // Queues the clip, to play after everything that already plays or is queued on its layer.
    PlayingClip PlayNext(const ClipRef& clip, float crossFade = 0);

    // If the clip plays, stops it and all clips that are queued on its layer.
    void Stop(const ClipRef& clip);
    // Stops all clips.
    void Stop();

    bool IsPlaying() const;
    bool IsPlaying(const ClipRef& clip) const;
    bool IsPlaying(std::string_view name) const { return IsPlaying(LoadClip(name)); }

    // The player remembers a clip's speed and layer. At speed 0 a clip stands still, but counts as playing.
    void SetSpeed(const ClipRef& clip, float speed) { FindOrAddSettings(clip).speed = speed; }
    void SetLayer(const ClipRef& clip, int layer) { FindOrAddSettings(clip).layer = layer; }
    // The clip's present time, in seconds from its beginning: 0 unless it plays.
    float GetTime(const ClipRef& clip) const;
    void SetTime(const ClipRef& clip, float seconds);
    // Puts the objects into the clip's pose at that time, without playing the clip.
    void Sample(const ClipRef& clip, float seconds);

    const ClipRef& GetClip() const { return m_clip; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    // Called in every frame, after the clips have been moved on.
    virtual void OnClipsAdvanced() {}

private:
    friend class PlayingClip;
    friend struct ClipRunner;

    // The value that a track changes. It is looked up whenever a clip begins, since the objects may have changed.
    struct Channel {
        // A published field is of the kind `Numbers`, or, if it jumps from key to key, `Steps`.
        enum Kind { Position, Rotation, Scale, Active, Numbers, Steps } kind;
        const ClipTrack* track;
        Ref<Component> component;
        const PublishedField* field; // null for the kinds from `Position` to `Active`
        Vector4 from;                // the value before the clip began, for a cross-fade
        int lastKey = -1;            // the key that was applied last, for `Active` and `Steps`
    };
    struct QueuedClip {
        ClipRef clip;
        float crossFade;
        uint32_t id;
    };
    struct Layer {
        int index = 0;
        ClipRef clip;    // null: nothing plays
        uint32_t id = 0; // of the `PlayingClip`
        std::vector<Channel> channels;
        double time = 0;         // seconds from the clip's beginning
        double lastAdvanced = 0; // when `time` was advanced last, by the world's clock
        double fadedFor = 0;     // seconds of the cross-fade that are over
        float crossFade = 0;     // seconds
        size_t nextCall = 0;     // an index in the clip's calls
        std::vector<QueuedClip> queue;
    };
    struct Settings {
        ClipRef clip;
        int layer = 0;
        float speed = 1;
    };

    static ClipRef LoadClip(std::string_view name);
    Settings& FindOrAddSettings(const ClipRef& clip);
    Layer& FindOrAddLayer(const ClipRef& clip);
    const Layer* FindLayer(const ClipRef& clip) const;
    bool IsPlaying(uint32_t id) const;

    void Begin(Layer& layer, const ClipRef& clip, float crossFade, uint32_t id);
    void FindChannels(const Clip& clip, std::vector<Channel>& channels) const;
    void Advance();
    void Advance(Layer& layer);
    // Applies the present pose of the layer's clip; a `weight` below 1 mixes it with the values before the clip. This
    // may switch objects on or off, whose components may then stop the clip or begin another.
    void ApplyPose(Layer& layer, float weight);
    // Makes the calls that are due by that time. Returns false if one of them has stopped the clip or begun another.
    bool CallUpTo(Layer& layer, double time);
    void Call(const ClipCall& call);
    // Returns false if there is no such object or field, or if its value is of another kind.
    bool FindChannel(const ClipTrack& track, Channel& channel) const;
    static void ApplyPose(std::vector<Channel>& channels, float time, float weight);
    static Vector4 GetValue(const Channel& channel);
    static void SetValue(const Channel& channel, Vector4 value);
    static void ApplyKey(const Channel& channel, size_t key); // for `Active` and `Steps`

    ClipRef m_clip;
    bool m_playAtOnce = false;

    std::vector<std::unique_ptr<Layer>> m_layers; // the highest last
    std::vector<Settings> m_settings;
    std::vector<Channel> m_sampleChannels; // of the last call of `Sample`: the next call uses their memory again
    uint32_t m_lastId = 0;                 // the last id that a `PlayingClip` got
    bool m_isRegistered = false;           // with the world's `ClipRunner`
    PUBLISH(ClipPlayer, Component, m_clip, m_playAtOnce)
};

inline bool PlayingClip::IsPlaying() const { return m_player && m_player->IsPlaying(m_id); }

namespace SequenceWaits {

class ForClip : public SequenceWait {
public:
    explicit ForClip(PlayingClip clip) : m_clip(std::move(clip)) {}
    bool IsOver() override { return !m_clip.IsPlaying(); }

private:
    PlayingClip m_clip;
};

} // namespace SequenceWaits

// Awaiting a clip that has ended takes no time.
class ClipAwaiter : public WaitAwaiter<SequenceWaits::ForClip> {
public:
    using WaitAwaiter::WaitAwaiter;
    bool await_ready() { return IsOver(); }
};
inline ClipAwaiter operator co_await(const PlayingClip& clip) { return ClipAwaiter(clip); }
