using Varnolo.Match.Ai.Profiles;

namespace Levels.Journey;

/// <summary>A level as its author thinks of it.</summary>
/// <param name="Note">What is special about it, for whoever compares it with its neighbours.</param>
public sealed record Level(int Number, string Note)
{
    /// <summary>The stones that win a round.</summary>
    public required int Target { get; init; }

    /// <summary>A digit for each pit of the player, the last one beside the store; after 9 comes A. The opponent has the same unless it says otherwise.</summary>
    public string Board { get; init; } = "444444";
    public string? Theirs { get; init; }

    /// <summary>Stones that lie in the stores at the start.</summary>
    public (int Own, int Theirs) Stores { get; init; }

    public float? TurnSeconds { get; init; }

    /// <summary>What the opponent brings: B burns, S swaps, P pushes back, T takes one.</summary>
    public string Boosts { get; init; } = "";
    public string Style { get; init; } = BotProfileNames.LegacyBot;

    /// <summary>Who waits, if it is a boss.</summary>
    public string Boss { get; init; } = "";

    /// <summary>How often the player begins, from 0 to 1, where it matters to the idea.</summary>
    public float? Starts { get; init; }

    /// <summary>How many of a hundred matches somebody shall win who looks one move ahead. The opponent's strength follows from it.</summary>
    public int Wins { get => field > 0 ? field : Tide.GetWins(Number); init; }

    public bool IsBoss => Number % 10 == 0;
}

/// <summary>Each ten levels rise towards their boss and fall behind it, and the sea rises slowly.</summary>
static class Tide
{
    private const int LastLevel = 200;

    private static readonly int[] Wave = [82, 80, 77, 73, 78, 74, 70, 67, 64];

    public static int GetWins(int level) => level switch
    {
        < 10 => 95,
        10 => 70,
        _ when level % 10 == 0 => 56 - 12 * Math.Min(level, LastLevel) / LastLevel,
        _ => Wave[level % 10 - 1] - 5 * Math.Min(level, LastLevel) / LastLevel,
    };
}
