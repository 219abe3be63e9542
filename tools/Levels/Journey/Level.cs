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

    /// <summary>Boards of the same kind, of which the bench takes the first that plays well. None where the board is the author's own.</summary>
    public IReadOnlyList<(string Board, string? Theirs, int Target)> Boards { get; init; } = [];

    /// <summary>The boards of the rounds before the last one.</summary>
    public IReadOnlyList<(string Board, string? Theirs)> EarlierBoards { get; init; } = [];

    /// <summary>Stones that lie in the stores at the start.</summary>
    public (int Own, int Theirs) Stores { get; init; }

    public float? TurnSeconds { get => field ?? Chapter.TurnSeconds; init; }

    /// <summary>What the opponent brings: B burns, S swaps, P pushes back, T takes one.</summary>
    public string Boosts { get; init; } = "";

    /// <summary>How the opponent plays. Ordinary ones have the style of their face.</summary>
    public string Style { get => field ?? (Number > LastFirstStep && !IsBoss ? Faces.GetStyle(Number) : BotProfileNames.LegacyBot); init; }

    /// <summary>Who waits, if it is a boss.</summary>
    public string Boss { get; init; } = "";

    /// <summary>How often the player begins, from 0 to 1, where it matters to the idea.</summary>
    public float? Starts { get; init; }

    /// <summary>The rules that it goes by.</summary>
    public Chapter Chapter => Chapter.Of(Number);

    /// <summary>How many of a hundred matches a regular player shall win. The opponent's strength and the player's lead follow from it.</summary>
    public int Wins { get => field > 0 ? field : Tide.GetWins(Number); init; }

    public bool IsBoss => Number % 10 == 0;

    /// <summary>Those in the pits of both sides.</summary>
    public int Stones => ReadPits(Board).Sum() + ReadPits(Theirs ?? Board).Sum();

    /// <summary>The levels up to here are lessons, with opponents of their own.</summary>
    public const int LastFirstStep = 10;

    /// <summary>The level as it is played once the bench has found what suits it.</summary>
    public Level Tune(Strength strength)
    {
        var (board, theirs, target) = Boards.Count == 0 ? (Board, Theirs, Target) : Boards[strength.Board];
        return this with { Board = board, Theirs = theirs, Stores = (Stores.Own + Math.Max(0, strength.Lead), Stores.Theirs + Math.Max(0, -strength.Lead)), Target = Chapter.GrowsWithLead ? target + Math.Abs(strength.Lead) : target };
    }

    /// <summary>The same for boards that are the same, or the same turned round.</summary>
    public static string GetKey(string board, string? theirs)
    {
        var key = $"{board} {theirs ?? board}";
        var turned = $"{Turn(board)} {Turn(theirs ?? board)}";
        return string.CompareOrdinal(key, turned) < 0 ? key : turned;

        static string Turn(string board) => string.Concat(board.Reverse());
    }

    public static int[] ReadPits(string digits) => [.. digits.Select(static digit => digit <= '9' ? digit - '0' : digit - 'A' + 10)];
}

/// <summary>Each ten levels rise towards their boss and fall behind it, and after the first hundred the sea rises slowly.</summary>
static class Tide
{
    private const int Ebb = 100, Flood = 200, Height = 6;

    private static readonly int[] Wave = [84, 83, 82, 81, 80, 78, 76, 74, 72];

    public static int GetWins(int level) => level switch
    {
        < 10 => 95,
        10 => 70,
        _ when level % 10 == 0 => level <= Ebb ? 57 : 54,
        _ => Wave[level % 10 - 1] - Height * (Math.Clamp(level, Ebb, Flood) - Ebb) / (Flood - Ebb),
    };
}
