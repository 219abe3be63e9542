using Stagix;

namespace Varnolo.Sound;

using Sound = Stagix.Sound;

/// <summary>A sound with its name.</summary>
public sealed record AudioClip(string Name, Sound Sound)
{
    /// <summary>
    /// How many seconds the music takes to return to full volume after this sound. Used for victory and defeat; 0 leaves the music unchanged.
    /// </summary>
    public float MusicReturnSeconds { get; init; }

    /// <summary>Whether the sound means that a tap was refused. It then replaces any other sound for the tap.</summary>
    public bool IsRefusal { get; init; }
}

/// <summary>
/// A clip with its playback settings. In code, the constructor selects the clip, and <see cref="NoiseSetName"/> the set that plays it, which determines the
/// volume. The other properties that can select a clip or a set are for noises that are described as data.
/// </summary>
public sealed class Noise
{
    /// <summary>A small pitch variation that makes repeated sounds less mechanical. A larger one would sound out of tune.</summary>
    public const float SlightVariation = .005f;

    public Noise() { }

    public Noise(AudioClip audioClip, float pitchVariation = 0)
    {
        AudioClip = audioClip;
        AudioClipName = audioClip.Name;
        PitchVariation = pitchVariation;
    }

    /// <summary>Returns a quieter noise, for the opponent's actions.</summary>
    public static Noise Afar(AudioClip audioClip) => new(audioClip) { NoiseSetName = NoiseManager.AfarName };

    /// <summary>Like <see cref="Afar"/>, but also lower and darker, for clips that the player's actions use too. Transposes G down to C.</summary>
    public static Noise AfarAndLower(AudioClip audioClip) =>
        new(audioClip, SlightVariation) { NoiseSetName = NoiseManager.AfarName, Pitch = Notes.C4 / Notes.G4 };

    /// <summary>The clip to play. Without one, the noise is silent.</summary>
    public AudioClip? AudioClip { get; set; }

    /// <summary>The name by which the set finds the clip.</summary>
    public string AudioClipName { get; set; } = "";

    /// <summary>The position of the clip in its set, starting at 1. Only used if the set has no clip with the name.</summary>
    public int AudioClipIndex { get; set; }

    /// <summary>The set that plays the clip. If it is null, <see cref="NoiseSetName"/> decides.</summary>
    public NoiseSet? NoiseSet { get; set; }

    /// <summary>The name of the set that plays the clip.</summary>
    public string NoiseSetName { get; set; } = NoiseManager.EffectsName;

    /// <summary>Only for information. All sounds of a set are played at the set's volume.</summary>
    public float Volume { get; set; }

    public float Pitch { get; set; } = 1;

    /// <summary>How far the pitch may vary, up or down.</summary>
    public float PitchVariation { get; set; }
    public bool Loop { get; set; }

    /// <summary>Lets the pitch vary from now on.</summary>
    public void RandomizePitch(float variation) => PitchVariation = variation;

    public void Play()
    {
        if (AudioClip != null && NoiseManager.HasInstance) NoiseManager.MakeNoise(this);
    }
}

/// <summary>A noise that other components of its node can play.</summary>
public sealed class NoiseEffect : Stagelet
{
    public required Noise Noise { get; init; }
    public float PitchVariation { get; set; }

    public void Play()
    {
        Noise.PitchVariation = PitchVariation;
        Noise.Play();
    }
}
