namespace Varnolo.Sound;

/// <summary>All sounds and all music of the game.</summary>
internal static class Clips
{
    public static readonly AudioClip[] Effects = [.. BoardSounds.All, .. MatchSounds.All, .. UiSounds.All, .. ResultSounds.All];

    public static readonly AudioClip[] Music = Sound.Music.All;
}
