using Stagix;

namespace Varnolo.Sound;

/// <summary>Plays the clips of a set.</summary>
internal abstract class SetRunner(NoiseSet noiseSet)
{
    protected NoiseSet NoiseSet => noiseSet;

    protected SoundGroup Group { get; } = new() { Volume = noiseSet.Volume };

    public abstract void Play(AudioClip clip, Noise noise);
    public abstract void SetActive(bool active);
    public abstract void Stop();

    /// <summary>Temporarily lowers the volume.</summary>
    public void Dip(float level, float seconds, float secondsToReturn) => Group.Dip(level, seconds, secondsToReturn);

    // Only music can be paused and resumed.
    public virtual void Pause() { }
    public virtual void Resume() { }

    protected Voice Start(AudioClip clip, Noise noise, float delay = 0) =>
        noiseSet.Stage.Sound.Play(clip.Sound, pitch: noise.Pitch, variation: noise.PitchVariation / noise.Pitch, group: Group, delay: delay);
}

/// <summary>Plays each clip up to seven times at once, and ignores further requests.</summary>
internal sealed class MultipleInstance(NoiseSet noiseSet) : SetRunner(noiseSet)
{
    private const int MaxAtOnce = 7;

    // The delay between copies of a clip that start in the same frame, in seconds. Otherwise, many stones landing together would be too loud.
    private const float StaggerSeconds = .024f;

    private readonly Dictionary<AudioClip, Instances> _instances = [];

    public override void Play(AudioClip clip, Noise noise)
    {
        if (!NoiseSet.Active) return;
        if (!_instances.TryGetValue(clip, out var instances))
        {
            instances = new();
            _instances[clip] = instances;
        }
        instances.Voices.RemoveAll(static voice => !voice.IsPlaying);
        if (instances.Voices.Count >= MaxAtOnce) return;

        var frame = NoiseSet.Stage.Clock.Frame;
        instances.IndexInFrame = instances.LastFrame == frame ? instances.IndexInFrame + 1 : 0;
        instances.LastFrame = frame;
        instances.Voices.Add(Start(clip, noise, delay: instances.IndexInFrame * StaggerSeconds));
    }

    public override void SetActive(bool active)
    {
        if (!active) Stop();
    }

    public override void Stop()
    {
        foreach (var instances in _instances.Values)
            foreach (var voice in instances.Voices) voice.Stop();
    }

    private sealed class Instances
    {
        public List<Voice> Voices { get; } = [];
        public long LastFrame { get; set; }
        public int IndexInFrame { get; set; }
    }
}

/// <summary>
/// Plays one clip at a time. A looping clip crossfades into the next at the same position. Switching the set off pauses the clip, and
/// switching it on resumes it. <see cref="Pause"/> stops the clip instead, so that <see cref="Resume"/> plays it from the beginning.
/// </summary>
internal sealed class SingularStream(NoiseSet noiseSet) : SetRunner(noiseSet)
{
    private const float FadeInSeconds = 1.5f, CrossfadeSeconds = 1.2f;

    private Playback? _current, _paused;

    private sealed record Playback(Voice Voice, AudioClip Clip, Noise Noise);

    public override void Play(AudioClip clip, Noise noise)
    {
        var voice = noise.Loop ? Crossfade(clip) : Replace(clip, noise);
        _current = new(voice, clip, noise);
        SetActive(NoiseSet.Active);
    }

    /// <summary>Lets the current clip fade out while the next one fades in.</summary>
    private Voice Crossfade(AudioClip clip) => NoiseSet.Stage.Sound.PlayLoop(clip.Sound, Group, FadeInSeconds, CrossfadeSeconds);

    private Voice Replace(AudioClip clip, Noise noise)
    {
        Stop();
        return Start(clip, noise);
    }

    public override void SetActive(bool active)
    {
        Group.IsPaused = !active;
        // The "suspended set" in the log is only a name for paused music.
        var isSuspended = !active && _current?.Voice.IsPlaying == true;
        if (isSuspended) Log.Info("Added to suspended set");
    }

    public override void Stop()
    {
        // The group doesn't contain the current clip yet if that is still being rendered.
        _current?.Voice.Stop();
        NoiseSet.Stage.Sound.Stop(Group);
    }

    /// <summary>Stops the clip until it's resumed.</summary>
    public override void Pause()
    {
        if (!NoiseSet.Active) return;
        Stop();
        _paused = _current;
    }

    /// <summary>Plays the paused clip again from the beginning.</summary>
    public override void Resume()
    {
        if (_paused != null) Play(_paused.Clip, _paused.Noise);
    }
}
