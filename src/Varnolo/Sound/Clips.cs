namespace Varnolo.Sound;

/// <summary>All of the game's sounds and music.</summary>
internal static class Clips
{
    public static readonly AudioClip[] Effects = [.. BoardSounds.All, .. MatchSounds.All, .. UiSounds.All, .. ResultSounds.All];

    public static readonly AudioClip[] Music = Sound.Music.All;
}
