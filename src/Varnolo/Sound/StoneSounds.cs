namespace Varnolo.Sound;

/// <summary>
/// The sounds of one player's stones. The pitch rises with each stone that lands. The player's stones start at G. The opponent's start
/// at the C below and are quieter, so that players can hear whose turn it is.
/// </summary>
public sealed class StoneSounds
{
    private const int ManyStones = 3;

    // The number of notes after which the pitch returns to the first one.
    private const int StepsPerClimb = 8;

    private readonly float _pitch;
    private readonly int _firstNote;
    private readonly Noise _manyLanding, _storeLanding;
    private int _landedCount;

    private StoneSounds(Func<AudioClip, Noise> createNoise, int firstNote)
    {
        _firstNote = firstNote;
        Launch = createNoise(BoardSounds.StoneLaunch);
        Launch.RandomizePitch(.1f);
        Landing = createNoise(BoardSounds.StoneLanding);
        _manyLanding = createNoise(BoardSounds.ManyStonesLanding);
        _storeLanding = createNoise(BoardSounds.StoreLanding);
        _pitch = _storeLanding.Pitch;
    }

    public static StoneSounds OfPlayer() => new(static clip => new(clip, Noise.SlightVariation), Notes.G);

    public static StoneSounds OfOpponent() => new(Noise.AfarAndLower, Notes.C);

    public Noise Launch { get; }

    /// <summary>The sound of a stone that lands in a nearly empty pit. Can be replaced, or null for silence.</summary>
    public Noise? Landing { get; set; }

    /// <summary>Resets the pitch. Called when a new sow begins.</summary>
    public void Begin() => _landedCount = 0;

    /// <summary>Returns the sound for a stone that lands.</summary>
    /// <param name="stones">The number of stones that are now in the pit or store.</param>
    public Noise? Land(int stones, bool isStore)
    {
        var pitch = _pitch * Notes.Climb(_landedCount % StepsPerClimb, _firstNote);
        _landedCount++;
        // Stores always have the same pitch, but their stones raise it for the next pit.
        if (isStore) return _storeLanding;
        var noise = stones >= ManyStones ? _manyLanding : Landing;
        noise?.Pitch = pitch;
        return noise;
    }
}
