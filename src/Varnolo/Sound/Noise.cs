using Stagix;

namespace Varnolo.Sound;

using Sound = Stagix.Sound;

/// <summary>A recipe and its name.</summary>
public sealed record AudioClip(string Name, Sound Sound)
{
    /// <summary>For what is celebrated or mourned: the music steps back and returns within these seconds. 0 leaves it alone.</summary>
    public float MusicReturns { get; init; }

    /// <summary>It says no to a tap, and is heard alone.</summary>
    public bool IsRefusal { get; init; }
}

/// <summary>A sound of a set and how it shall be played. Views hold one for each thing that is heard.</summary>
public sealed class Noise
{
    /// <summary>No two strokes of a hand are quite alike. What strays further is out of tune.</summary>
    public const float Slight = .005f;

    public Noise() { }

    public Noise(AudioClip audioClip, float pitchVariation = 0)
    {
        AudioClip = audioClip;
        AudioClipName = audioClip.Name;
        PitchVariation = pitchVariation;
    }

    /// <summary>For what the opponent does: quieter.</summary>
    public static Noise Afar(AudioClip audioClip) => new(audioClip) { NoiseSetName = NoiseManager.AfarName };

    /// <summary>And also lower and darker, where he sounds like the player: C is then what G was.</summary>
    public static Noise AfarAndLower(AudioClip audioClip) => new(audioClip, Slight) { NoiseSetName = NoiseManager.AfarName, Pitch = Notes.C4 / Notes.G4 };

    /// <summary>The set to play in, found by its node's name when <see cref="NoiseSet"/> is none of the scene's.</summary>
    public string NoiseSetName { get; set; } = NoiseManager.EffectsName;
    public NoiseSet? NoiseSet { get; set; }

    /// <summary>Without one nothing is heard.</summary>
    public AudioClip? AudioClip { get; set; }
    public string AudioClipName { get; set; } = "";

    /// <summary>The clip's number in its set, from 1, for a noise without a name.</summary>
    public int AudioClipIndex { get; set; }

    /// <summary>Kept for whoever carries noises about; a set plays all at its own volume.</summary>
    public float Volume { get; set; }

    public float Pitch { get; set; } = 1;

    /// <summary>How far the pitch may stray to both sides.</summary>
    public float PitchVariation { get; set; }
    public bool Loop { get; set; }

    public void RandomizePitch(float variation) => PitchVariation = variation;

    public void Play()
    {
        if (AudioClip != null && NoiseManager.HasInstance) NoiseManager.MakeNoise(this);
    }
}

/// <summary>A noise that other components of its node can set off.</summary>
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
