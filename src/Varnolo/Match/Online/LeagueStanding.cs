using Varnolo.Match.Duels;

namespace Varnolo.Match.Online;

/// <summary>Where somebody stands on the way from one step of the leagues to the next.</summary>
/// <param name="Number">The step, from the lowest.</param>
/// <param name="Value">The trophies won since the step began.</param>
/// <param name="Goal">How many of them lead to the next one; 0 at the top.</param>
public readonly record struct LeagueStanding(int Number, int Value, int Goal)
{
    private static readonly CombinedText[] Names =
    [
        Phrases.LeagueWood,
        Phrases.LeagueSilver,
        Phrases.LeagueGold,
        Phrases.LeagueEmerald,
        Phrases.LeagueAmethyst,
    ];

    public bool IsLast => Goal == 0;

    public static LeagueStanding Of(int trophies)
    {
        var steps = LeaguesConfig.Table.Steps;
        var step = LeaguesConfig.Table.Find(trophies);
        var from = FindStart(step.League);
        return new(step.League, trophies - from, step == steps[^1] ? 0 : step.MaxTrophies + 1 - from);
    }

    /// <summary>The fewest trophies of a step.</summary>
    public static int FindStart(int step) => LeaguesConfig.Table.Steps.LastOrDefault(lower => lower.League < step)?.MaxTrophies + 1 ?? 0;

    /// <summary>The league and the step within it: Gold 2.</summary>
    public static CombinedText NameOf(int step) => Phrases.LeagueStep(NameOfLeague(step), (step - 1) % LeagueTable.StepsPerLeague + 1);

    public static CombinedText NameOfLeague(int step) => Names[Math.Clamp((step - 1) / LeagueTable.StepsPerLeague, 0, Names.Length - 1)];
}
