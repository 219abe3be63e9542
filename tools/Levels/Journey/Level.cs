using Varnolo.Match.Ai.Profiles;

namespace Levels.Journey;

/// <summary>A level as its author designs it.</summary>
/// <param name="Note">What is special about the level, for comparing it with its neighbours.</param>
public sealed record Level(int Number, string Note)
{
    /// <summary>The number of stones that win a round.</summary>
    public required int Target { get; init; }

    /// <summary>
    /// One digit for each of the player's pits, with the one beside the store last. A stands for
    /// 10, B for 11 and so on. The opponent has the same board unless <see cref="Theirs"/> is set.
    /// </summary>
    public string Board { get; init; } = "444444";
    public string? Theirs { get; init; }

    /// <summary>
    /// The boards and targets to choose from. The benchmark takes the first ones that play well. If empty, the level has only
    /// <see cref="Board"/> and <see cref="Target"/>.
    /// </summary>
    public IReadOnlyList<(string Board, string? Theirs, int Target)> Boards { get; init; } = [];

    /// <summary>The boards of the rounds before the last one.</summary>
    public IReadOnlyList<(string Board, string? Theirs)> EarlierBoards { get; init; } = [];

    /// <summary>The stones in both stores at the start.</summary>
    public (int Own, int Theirs) Stores { get; init; }

    public float? TurnSeconds { get => field ?? Chapter.TurnSeconds; init; }

    /// <summary>The opponent's boosts: B for burn, S for swap, P for back one, T for take one.</summary>
    public string Boosts { get; init; } = "";

    /// <summary>The opponent's playing style. By default, an ordinary opponent has the style of their face.</summary>
    public string Style { get => field ?? (Number > LastFirstStep && !IsBoss ? Faces.GetStyle(Number) : BotProfileNames.LegacyBot); init; }

    /// <summary>The ID of the boss, or empty in an ordinary level.</summary>
    public string Boss { get; init; } = "";

    /// <summary>The probability that the player moves first, or null if it doesn't matter for this level.</summary>
    public float? Starts { get; init; }

    /// <summary>The chapter, which determines the rules.</summary>
    public Chapter Chapter => Chapter.Of(Number);

    /// <summary>
    /// The percentage of matches that a regular player should win. The opponent's strength and the player's lead are chosen accordingly.
    /// </summary>
    public int Wins { get => field > 0 ? field : IntendedWins.GetWins(Number); init; }

    public bool IsBoss => Number % 10 == 0;

    /// <summary>The number of stones in the pits of both sides.</summary>
    public int Stones => ReadPits(Board).Sum() + ReadPits(Theirs ?? Board).Sum();

    /// <summary>The last introductory level. These levels have their own opponents.</summary>
    public const int LastFirstStep = 10;

    /// <summary>Returns the level as it is played, with the board, target and lead that the benchmark has found.</summary>
    public Level Tune(Strength strength)
    {
        var (board, theirs, target) = Boards.Count == 0 ? (Board, Theirs, Target) : Boards[strength.Board];
        var playerLead = Math.Max(0, strength.Lead);
        var opponentLead = Math.Max(0, -strength.Lead);
        return this with
        {
            Board = board,
            Theirs = theirs,
            Stores = (Stores.Own + playerLead, Stores.Theirs + opponentLead),
            Target = Chapter.GrowsWithLead ? target + playerLead + opponentLead : target,
        };
    }

    /// <summary>Returns a key that is the same for equal boards and for mirrored ones.</summary>
    public static string GetKey(string board, string? theirs)
    {
        var key = $"{board} {theirs ?? board}";
        var mirrored = $"{Mirror(board)} {Mirror(theirs ?? board)}";
        return string.CompareOrdinal(key, mirrored) < 0 ? key : mirrored;

        static string Mirror(string board) => string.Concat(board.Reverse());
    }

    public static int[] ReadPits(string digits) => [.. digits.Select(static digit => digit <= '9' ? digit - '0' : digit - 'A' + 10)];
}

/// <summary>
/// Determines how often levels should be won. In each group of ten they get harder up to the
/// boss and are easier again after it. Between levels 100 and 200 they also get harder overall.
/// </summary>
static class IntendedWins
{
    private const int RiseStart = 100, RiseEnd = 200, Rise = 6;

    private static readonly int[] WinsByPosition = [84, 83, 82, 81, 80, 78, 76, 74, 72];

    public static int GetWins(int level) => level switch
    {
        < 10 => 95,
        10 => 70,
        _ when level % 10 == 0 => level <= RiseStart ? 57 : 54,
        _ => WinsByPosition[level % 10 - 1] - Rise * (Math.Clamp(level, RiseStart, RiseEnd) - RiseStart) / (RiseEnd - RiseStart),
    };
}
