using Stagix;

namespace Varnolo.Sound;

using Sound = Stagix.Sound;

/// <summary>A sound with its name.</summary>
public sealed record AudioClip(string Name, Sound Sound)
{
    /// <summary>
    /// For sounds of success or defeat, during which the music is quieter: how long it takes to return to normal, in seconds.
    /// 0 leaves the music unchanged.
    /// </summary>
    public float MusicReturnSeconds { get; init; }

    /// <summary>Whether the sound tells the player that a tap was refused. No other sound is played for that tap.</summary>
    public bool IsRefusal { get; init; }
}

/// <summary>A sound of a set, and how to play it. Views have one for each of their sounds.</summary>
public sealed class Noise
{
    /// <summary>The pitch variation for sounds made by hand, which are never quite the same. A larger one sounds out of tune.</summary>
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

    /// <summary>Like <see cref="Afar"/>, but also lower and darker, for clips that the player's actions use too. G becomes C.</summary>
    public static Noise AfarAndLower(AudioClip audioClip) =>
        new(audioClip, SlightVariation) { NoiseSetName = NoiseManager.AfarName, Pitch = Notes.C4 / Notes.G4 };

    /// <summary>The name of the set's node. It is used if <see cref="NoiseSet"/> isn't one of the scene's sets.</summary>
    public string NoiseSetName { get; set; } = NoiseManager.EffectsName;
    public NoiseSet? NoiseSet { get; set; }

    /// <summary>If null, nothing is played.</summary>
    public AudioClip? AudioClip { get; set; }
    public string AudioClipName { get; set; } = "";

    /// <summary>The number of the clip in its set, starting at 1, for a noise without a name.</summary>
    public int AudioClipIndex { get; set; }

    /// <summary>Only stored for other code. A set plays all its sounds at the set's volume.</summary>
    public float Volume { get; set; }

    public float Pitch { get; set; } = 1;

    /// <summary>How far the pitch may vary, up or down.</summary>
    public float PitchVariation { get; set; }
    public bool Loop { get; set; }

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
