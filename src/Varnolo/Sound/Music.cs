namespace Varnolo.Sound;

/// <summary>The versions of the game's music. Each landscape has one for menus, one for matches and one for matches against bosses.</summary>
internal static class Music
{
    private const float Reverb = .5f;

    private static readonly AudioClip[] MenuClips = [.. Score.Leads.Select(static lead => Build(lead, ""))],
        MatchClips = [.. Score.Leads.Select(static lead => Build(lead, "Match", isMatch: true))],
        BossClips = [.. Score.Leads.Select(static lead => Build(lead, "Boss", isMatch: true, isBoss: true))];

    public static readonly AudioClip[] All = [.. MenuClips, .. MatchClips, .. BossClips];

    /// <param name="landscape">The landscape's id.</param>
    public static AudioClip Of(string landscape, bool isMatch, bool isBoss)
    {
        var landscapeIndex = Math.Max(0, Array.FindIndex(Score.Leads, lead => lead.Landscape == landscape));
        if (isBoss) return BossClips[landscapeIndex];
        return isMatch ? MatchClips[landscapeIndex] : MenuClips[landscapeIndex];
    }

    private static AudioClip Build(
        (string Landscape, Instrument Instrument, float Loudness) lead, string version, bool isMatch = false, bool isBoss = false) =>
        new(lead.Landscape + version, new(Score.Seconds, () => Score.Render(lead.Instrument, lead.Loudness, isMatch, isBoss), Reverb));
}
