namespace Levels.Journey;

/// <summary>
/// Goes on where the handmade levels end. Each new ten levels take their boards from one handmade stretch and their
/// manners (clock, boosts, style) from another, and every second time round the boards are turned. The bench then finds
/// the strength at which they are won as often as their place in the wave asks for.
/// </summary>
static class Recipe
{
    private const int FirstLevel = 201, LastLevel = 1000;

    /// <summary>The stretches that are worth coming back to: all but the first steps and the lessons with boosts.</summary>
    private const int FirstStretch = 4, Stretches = 16;

    /// <summary>On these boards no opponent with boosts is weak enough, so they leave them at home.</summary>
    private static readonly int[] WithoutBoosts = [204, 330, 488, 563, 668, 938];

    /// <summary>On these boards every opponent is too strong, so the player gets a few stones ahead.</summary>
    private static readonly int[] WithLead = [257, 289, 319, 337, 338, 379, 416, 455, 463, 468, 470, 489, 664, 699, 736, 775, 788, 808, 889, 897, 950, 977];

    public static readonly Level[] Levels = [.. Enumerable.Range(FirstLevel, LastLevel - FirstLevel + 1).Select(Create)];

    private static Level Create(int number)
    {
        var (stretch, position) = ((number - 1) / 10, (number - 1) % 10);
        var round = stretch / Stretches;
        var (board, manner) = (Find(stretch * 5, position), Find(stretch * 3 + round * 2 + 1, position));
        var isTurned = round % 2 == 0;
        return new(number, $"The {(isTurned ? "turned " : "")}board of {board.Number}, the manners of {manner.Number}")
        {
            Target = board.Target,
            Board = isTurned ? Turn(board.Board) : board.Board,
            Theirs = board.Theirs == null ? null : isTurned ? Turn(board.Theirs) : board.Theirs,
            Stores = WithLead.Contains(number) ? (board.Stores.Own + 3, board.Stores.Theirs) : board.Stores,
            Starts = board.Starts,
            TurnSeconds = manner.TurnSeconds,
            Boosts = WithoutBoosts.Contains(number) ? "" : manner.Boosts,
            Style = manner.Style,
            Boss = position < 9 ? "" : Find(stretch * 7 + round, position).Boss,
        };
    }

    private static Level Find(int stretch, int position) => Itinerary.Handmade[(FirstStretch + stretch % Stretches) * 10 + position];

    private static string Turn(string board) => string.Concat(board.Reverse());
}
