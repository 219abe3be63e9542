using Stagix;

namespace Varnolo.Sound;

/// <summary>The manner in which a set plays its clips.</summary>
internal abstract class SetRunner(NoiseSet noiseSet)
{
    protected NoiseSet NoiseSet => noiseSet;

    protected SoundGroup Group { get; } = new();

    public abstract void Play(AudioClip clip, Noise noise);
    public abstract void SetActive(bool active);
    public virtual void Pause() { }
    public virtual void Resume() { }

    protected Voice Start(AudioClip clip, Noise noise, bool loops) =>
        noiseSet.Stage.Sound.Play(clip.Sound, pitch: noise.Pitch, variation: noise.PitchVariation / noise.Pitch, group: Group, loops: loops);
}

/// <summary>Lets a clip sound up to seven times at once; what comes on top is dropped.</summary>
internal sealed class MultipleInstance(NoiseSet noiseSet) : SetRunner(noiseSet)
{
    private const int MostAtOnce = 7;

    private readonly Dictionary<AudioClip, List<Voice>> _instances = [];

    public override void Play(AudioClip clip, Noise noise)
    {
        if (!NoiseSet.Active) return;
        if (!_instances.TryGetValue(clip, out var voices)) _instances[clip] = voices = [];
        voices.RemoveAll(static voice => !voice.IsPlaying);
        if (voices.Count < MostAtOnce) voices.Add(Start(clip, noise, loops: false));
    }

    public override void SetActive(bool active)
    {
        if (active) return;
        foreach (var voices in _instances.Values)
            foreach (var voice in voices) voice.Stop();
    }
}

/// <summary>Plays on while others may come and go. Switched off, it stands still and goes on at the same place later.</summary>
internal sealed class SingularStream(NoiseSet noiseSet) : SetRunner(noiseSet)
{
    private (Voice Voice, AudioClip Clip, Noise Noise)? _playing, _awaiting;

    public override void Play(AudioClip clip, Noise noise)
    {
        _playing?.Voice.Stop();
        _playing = (Start(clip, noise, noise.Loop), clip, noise);
    }

    public override void SetActive(bool active) => Group.IsPaused = !active;

    public override void Pause()
    {
        if (!NoiseSet.Active) return;
        _playing?.Voice.Stop();
        _awaiting = _playing;
    }

    public override void Resume()
    {
        if (_awaiting is { } awaiting) Play(awaiting.Clip, awaiting.Noise);
    }
}
