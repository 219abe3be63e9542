using Stagix;

namespace Varnolo.Sound;

public enum NoiseSetType
{
    /// <summary>For music: plays one clip at a time, and pauses and resumes it.</summary>
    SingularStream,

    /// <summary>For effects: can play the same clip several times at once.</summary>
    MultipleInstance,
}

/// <summary>Clips that are played in the same way, and switched on and off together.</summary>
public sealed class NoiseSet : Stagelet
{
    private const float QuietMusicVolume = .4f, QuietSeconds = 1.8f;

    private SetRunner _setRunner = null!;

    /// <summary>The set that plays the music: the latest one of type <see cref="NoiseSetType.SingularStream"/>.</summary>
    public static NoiseSet? Stream { get; private set; }

    public NoiseSetType NoiseSetType { get; init; } = NoiseSetType.MultipleInstance;

    public required IReadOnlyList<AudioClip> Sounds { get; init; }

    /// <summary>The volume of the whole set, relative to other sets.</summary>
    public float Volume { get; init; } = 1;

    /// <summary>Whether the set is switched on.</summary>
    public bool Active { get; private set; } = true;

    public void Play(Noise noise)
    {
        if (FindClip(noise) is not { } clip) return;
        // The noise may only know the clip's position so far.
        noise.AudioClipName = clip.Name;
        _setRunner.Play(clip, noise);
        if (Active && clip.MusicReturnSeconds > 0) Stream?.PlayQuietly(clip.MusicReturnSeconds);
    }

    public void Pause() => _setRunner.Pause();

    public void Resume() => _setRunner.Resume();

    public void ChangeActive(bool active)
    {
        Active = active;
        _setRunner.SetActive(active);
    }

    public IReadOnlyList<AudioClip> GetAudioClips() => Sounds;

    protected override void Awake()
    {
        _setRunner = NoiseSetType == NoiseSetType.SingularStream ? new SingularStream(this) : new MultipleInstance(this);
        if (NoiseSetType == NoiseSetType.SingularStream) Stream = this;
    }

    protected override void OnDestroy()
    {
        _setRunner.Stop();
        if (Stream == this) Stream = null;
    }

    /// <summary>Lowers the volume for a moment, so that another sound can be heard.</summary>
    private void PlayQuietly(float secondsToReturn) => _setRunner.Dip(QuietMusicVolume, QuietSeconds, secondsToReturn);

    /// <summary>Finds a clip by its name or, if there is none with that name, by its position.</summary>
    private AudioClip? FindClip(Noise noise)
    {
        foreach (var clip in Sounds)
            if (clip.Name == noise.AudioClipName) return clip;
        var hasPosition = noise.AudioClipIndex > 0 && noise.AudioClipIndex <= Sounds.Count;
        return hasPosition ? Sounds[noise.AudioClipIndex - 1] : null;
    }

    // Types of callbacks for the code in Varnolo.Shelf. The game itself doesn't use them.

    public delegate void CallMe(int frame);

    public delegate void CallMeAfter();
}
