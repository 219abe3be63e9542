namespace Varnolo.Sound;

/// <summary>
/// The sounds of one side's stones. Each stone that lands is a step higher. The player's begin at G. The opponent's begin
/// at the C below and are quieter, so that players can hear whose turn it is.
/// </summary>
public sealed class StoneSounds
{
    private const int ManyStones = 3;

    // After this many steps, the stones begin at the bottom again.
    private const int Steps = 8;

    private readonly float _pitch;
    private readonly int _firstNote;
    private readonly Noise _manyLanding, _storeLanding;
    private int _landed;

    private StoneSounds(Func<AudioClip, Noise> build, int firstNote)
    {
        _firstNote = firstNote;
        Launch = build(BoardSounds.StoneLaunch);
        Launch.RandomizePitch(.1f);
        Landing = build(BoardSounds.StoneLanding);
        _manyLanding = build(BoardSounds.ManyStonesLanding);
        _storeLanding = build(BoardSounds.StoreLanding);
        _pitch = _storeLanding.Pitch;
    }

    public static StoneSounds OfPlayer() => new(static clip => new(clip, Noise.Slight), Notes.G);

    public static StoneSounds OfOpponent() => new(Noise.AfarAndLower, Notes.C);

    public Noise Launch { get; }

    public Noise? Landing { get; set; }

    /// <summary>Called when a new sow begins.</summary>
    public void Begin() => _landed = 0;

    /// <param name="stones">How many stones are there now.</param>
    public Noise? Land(int stones, bool isStore)
    {
        var pitch = _pitch * Notes.Climb(_landed++ % Steps, _firstNote);
        if (isStore) return _storeLanding;
        var noise = stones >= ManyStones ? _manyLanding : Landing;
        noise?.Pitch = pitch;
        return noise;
    }
}
