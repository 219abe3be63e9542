using Varnolo.Match.Duels;

namespace Varnolo.Match.Online;

/// <summary>A player's progress from one step of the leagues to the next.</summary>
/// <param name="Number">The number of the step, counted from the lowest.</param>
/// <param name="Value">How many trophies the player has above the start of the step.</param>
/// <param name="Goal">The number of trophies between the start of the step and the next one, or 0 at the top.</param>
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
        var start = FindStart(step.Number);
        var isLast = step == steps[^1];
        return new(step.Number, Value: trophies - start, Goal: isLast ? 0 : step.MaxTrophies + 1 - start);
    }

    /// <summary>Returns the minimum number of trophies for a step.</summary>
    public static int FindStart(int stepNumber)
    {
        var stepBelow = LeaguesConfig.Table.Steps.LastOrDefault(lower => lower.Number < stepNumber);
        return stepBelow == null ? 0 : stepBelow.MaxTrophies + 1;
    }

    /// <summary>Returns the name of the league and the number of the step within it, such as "Gold 2".</summary>
    public static CombinedText NameOf(int stepNumber)
    {
        var numberInLeague = (stepNumber - 1) % LeagueTable.StepsPerLeague + 1;
        return Phrases.LeagueStep(NameOfLeague(stepNumber), numberInLeague);
    }

    /// <summary>Returns the name of the league that contains the step.</summary>
    public static CombinedText NameOfLeague(int stepNumber)
    {
        var league = (stepNumber - 1) / LeagueTable.StepsPerLeague;
        return Names[Math.Clamp(league, 0, Names.Length - 1)];
    }
}
