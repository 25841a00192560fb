#pragma once

#include "platform/motion/Clip.h"
#include "platform/objects/Component.h"
#include "platform/objects/Sequence.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

class ClipPlayer;

// A clip that plays or waits for its turn. Reads as ended once it is over, stopped or replaced. Sequences await it:
//
//     co_await m_animation->Play("tile_raise");
class PlayingClip {
public:
    PlayingClip() = default;
    PlayingClip(const ClipPlayer& player, uint32_t id) : m_player(const_cast<ClipPlayer*>(&player)), m_id(id) {}
    bool IsPlaying() const;

private:
    Ref<ClipPlayer> m_player;
    uint32_t m_id = 0;
};

// Plays clips on its object and those below it. Every clip belongs to a layer, 0 at first. A layer plays one clip at a
// time; where several layers move the same value, the highest wins. What a clip has set stays when it ends.
//
//     {"type": "ClipPlayer", "m_clip": "clip:tile_spin", "m_playAtOnce": true}
class ClipPlayer : public Component {
public:
    using ClipRef = std::shared_ptr<const Clip>;

    // Plays the clip from its beginning, whose pose is taken at once. With `crossFade`, it takes over from the present
    // pose within that many seconds. Does nothing without a clip or on an inactive object.
    PlayingClip Play(const ClipRef& clip, float crossFade = 0);
    PlayingClip Play(std::string_view name, float crossFade = 0) { return Play(Named(name), crossFade); }
    // Plays the clip that the template names.
    PlayingClip Play() { return Play(m_clip); }
    // Plays the clip after everything that already plays or waits on its layer.
    PlayingClip PlayNext(const ClipRef& clip, float crossFade = 0);

    // If the clip plays, stops it and drops what waits on its layer.
    void Stop(const ClipRef& clip);
    void Stop();

    bool IsPlaying() const;
    bool IsPlaying(const ClipRef& clip) const;
    bool IsPlaying(std::string_view name) const { return IsPlaying(Named(name)); }

    // A clip's speed and layer are kept for the next time it plays. At speed 0 it stands still, but counts as playing.
    void SetSpeed(const ClipRef& clip, float speed) { SettingsOf(clip).speed = speed; }
    void SetLayer(const ClipRef& clip, int layer) { SettingsOf(clip).layer = layer; }
    // The seconds from the clip's beginning, while it plays.
    float GetTime(const ClipRef& clip) const;
    void SetTime(const ClipRef& clip, float seconds);
    // Takes the pose that the clip has at that time, without playing it.
    void Sample(const ClipRef& clip, float seconds);

    const ClipRef& GetClip() const { return m_clip; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    // After its clips have moved, each frame.
    virtual void OnMoved() {}

private:
    friend class PlayingClip;
    friend struct ClipRunner;

    // Where a track's value lies. Found anew whenever a clip begins, since the objects may have changed.
    struct Channel {
        enum Kind { Position, Rotation, Scale, Active, Numbers, Steps } kind;
        const ClipTrack* track;
        Ref<Component> component;
        const PublishedField* field; // null: of the object itself
        Vector4 from;                // as the clip found it
        int lastKey = -1;            // the last one set, for `Steps`
    };
    struct Waiting {
        ClipRef clip;
        float crossFade;
        uint32_t id;
    };
    struct Layer {
        int index = 0;
        ClipRef clip; // null: nothing plays
        uint32_t id = 0;
        std::vector<Channel> channels;
        double time = 0;
        double clock = 0; // when it moved last
        double faded = 0;
        float crossFade = 0;
        size_t nextCall = 0;
        std::vector<Waiting> waiting;
    };
    struct Settings {
        ClipRef clip;
        int layer = 0;
        float speed = 1;
    };

    static ClipRef Named(std::string_view name);
    Settings& SettingsOf(const ClipRef& clip);
    Layer& LayerOf(const ClipRef& clip);
    const Layer* FindLayer(const ClipRef& clip) const;
    bool IsPlaying(uint32_t id) const;

    void Begin(Layer& layer, const ClipRef& clip, float crossFade, uint32_t id);
    void Bind(const Clip& clip, std::vector<Channel>& channels) const;
    void Move();
    void Move(Layer& layer);
    // Applies the pose of the layer's clip. Objects that this switches on or off may stop the clip or begin another.
    void Pose(Layer& layer, float weight);
    // False if one of the called operations ended the clip or began another.
    bool CallUpTo(Layer& layer, double time);
    void Call(const ClipCall& call);
    // Fails when there is nothing of that name, or not of that kind.
    bool Bind(const ClipTrack& track, Channel& channel) const;
    static void Pose(std::vector<Channel>& channels, float time, float weight);
    static Vector4 Get(const Channel& channel);
    static void Set(const Channel& channel, Vector4 value);
    static void SetStep(const Channel& channel, size_t key);

    ClipRef m_clip;
    bool m_playAtOnce = false;

    std::vector<std::unique_ptr<Layer>> m_layers; // the highest last
    std::vector<Settings> m_settings;
    std::vector<Channel> m_sampled;
    uint32_t m_lastId = 0;
    bool m_isMoved = false; // the engine has it in its list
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
