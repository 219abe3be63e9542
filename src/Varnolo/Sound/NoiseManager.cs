using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Sound;

/// <summary>Plays sounds from the scene's sound sets, which are attached to the child nodes.</summary>
public sealed class NoiseManager : Stagelet
{
    public const string EffectsName = "Sfx", MusicName = "Music";

    /// <summary>The name of the set for effects that the player doesn't cause.</summary>
    public const string AfarName = "AfarSfx";

    private const float AfarVolume = .62f;

    private static NoiseManager? _instance;

    private long _refusalFrame = -1;

    public static NoiseManager? Instance => _instance.OnStage() ?? (_instance = Stage.Current.Scenes.FindFirst<NoiseManager>());

    public static bool HasInstance => Instance != null;

    /// <summary>Whether a tap was refused in this frame. If so, no other sound is played for the tap.</summary>
    public static bool HasRefused => Instance is { } manager && manager._refusalFrame == manager.Stage.Clock.Frame;

    /// <summary>Returns a node with the manager and the game's sound sets.</summary>
    public static Stagenode Build() => new("Sounds")
    {
        new NoiseManager(),
        new ButtonSounds(),
        new Stagenode(EffectsName) { new NoiseSet { Sounds = Clips.Effects } },
        new Stagenode(AfarName) { new NoiseSet { Sounds = Clips.Effects, Volume = AfarVolume } },
        new Stagenode(MusicName) { new NoiseSet { NoiseSetType = NoiseSetType.SingularStream, Sounds = Clips.Music } },
    };

    public static void MakeNoise(Noise noise)
    {
        var manager = Instance ?? throw new InvalidOperationException("Cannot find a NoiseManager in active scene.");
        if (noise.AudioClip?.IsRefusal == true) manager._refusalFrame = manager.Stage.Clock.Frame;
        manager.GetNoiseSet(noise)?.Play(noise);
    }

    public static IReadOnlyList<NoiseSet> GetNoiseSets() => Instance is { } manager ? [.. manager.Node.AllBelow<NoiseSet>()] : [];

    /// <summary>Returns all clips of the sets, without duplicates.</summary>
    public static IEnumerable<AudioClip> GetAudioClips() => GetNoiseSets().SelectMany(static set => set.GetAudioClips()).Distinct();

    private NoiseSet? GetNoiseSet(Noise noise)
    {
        NoiseSet? named = null;
        foreach (var set in Node.AllBelow<NoiseSet>())
        {
            if (set == noise.NoiseSet) return set;
            if (set.Node.Name.Equals(noise.NoiseSetName, StringComparison.OrdinalIgnoreCase)) named ??= set;
        }
        return named;
    }
}
