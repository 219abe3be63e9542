namespace Varnolo.Sound;

/// <summary>The versions of the game's music. Each landscape has one for menus, one for matches and one for matches against bosses.</summary>
internal static class Music
{
    private const float Reverb = .5f;

    public static readonly AudioClip[] All =
    [
        .. Score.Leads.Select(static lead => Build(lead, "")),
        .. Score.Leads.Select(static lead => Build(lead, "Match", isMatch: true)),
        .. Score.Leads.Select(static lead => Build(lead, "Boss", isMatch: true, isBoss: true)),
    ];

    /// <param name="landscape">The landscape's id.</param>
    public static AudioClip Of(string landscape, bool isMatch, bool isBoss)
    {
        var index = Math.Max(0, Array.FindIndex(Score.Leads, lead => lead.Landscape == landscape));
        return All[index + Score.Leads.Length * (isBoss ? 2 : isMatch ? 1 : 0)];
    }

    private static AudioClip Build(
        (string Landscape, Func<float, float, float> Instrument, float Loudness) lead, string version, bool isMatch = false, bool isBoss = false) =>
        new(lead.Landscape + version, new(Score.Seconds, () => Score.Render(lead.Instrument, lead.Loudness, isMatch, isBoss), Reverb));
}
