namespace Levels.Journey;

/// <summary>
/// Goes on where the handmade levels end, in chapters of ten that take turns. Each takes the ideas of its boards from one
/// handmade stretch and its manners from another. No board is ever the same as another one, nor the same turned round.
/// </summary>
static class Recipe
{
    public const int FirstLevel = 201, LastLevel = 1000;

    private const int BoardsOfALevel = 8, RichSide = 24, MostTarget = 24, MostBossTarget = 18, Patience = 500;

    /// <summary>In percent. Where somebody is far ahead on every board, the round ends before it gets worse.</summary>
    public static readonly int[] Targets = [100, 80, 60];

    /// <summary>The stretches that are worth coming back to: all but the first steps and the lessons with boosts.</summary>
    private const int FirstStretch = 4, Stretches = 16;

    /// <summary>Levels whose board is like another one than the next in turn, since a sprint on that would be won with the first sow.</summary>
    private static readonly Dictionary<int, int> Exceptions = new() { [229] = 99, [349] = 129 };

    private static readonly HashSet<string> KnownBoards = [.. Itinerary.Handmade.Select(static level => Level.GetKey(level.Board, level.Theirs))];

    public static readonly Level[] Levels = [.. Enumerable.Range(FirstLevel, LastLevel - FirstLevel + 1).Select(Create)];

    private static Level Create(int number)
    {
        var stretch = (number - 1) / 10;
        var position = (number - 1) % 10;
        var round = stretch / Stretches;
        var chapter = Chapter.Of(number);

        // The last one of all is an old friend.
        var board = number == LastLevel ? Itinerary.Handmade[^1]
            : Exceptions.TryGetValue(number, out var like) ? Itinerary.Handmade[like - 1]
            : Find(stretch * 5, position);
        var manner = number == LastLevel ? board : Find(stretch * 3 + round * 2 + 1, position);
        var boards = FindBoards(number, board, chapter);
        return new(number, $"{chapter.Id}: like the board of {board.Number}, the manners of {manner.Number}")
        {
            Target = boards[0].Target,
            Board = boards[0].Board,
            Theirs = boards[0].Theirs,
            Boards = [.. Targets.SelectMany(share => boards.Select(board => board with { Target = board.Target * share / 100 }))],
            Starts = board.Starts,
            Boosts = manner.Boosts,
            Style = position < 9 ? Faces.GetStyle(number) : board.Style,
            Boss = board.Boss,
        };
    }

    /// <summary>
    /// Moves stones of a board about until it is one that nobody has seen, at first a few and then ever more. On rich
    /// boards somebody soon is far ahead, so each has fewer stones than the one before. Where nearly all that is close by
    /// has been seen, it looks further away.
    /// </summary>
    public static List<(string Board, string? Theirs, int Target)> FindBoards(int number, Level like, Chapter chapter)
    {
        var chance = new Random(number);
        List<(string Board, string? Theirs, int Target)> boards = [];
        var misses = 0;
        while (boards.Count < BoardsOfALevel)
        {
            var board = Vary(like.Board);
            var theirs = like.Theirs == null ? null : Vary(like.Theirs);
            if (!KnownBoards.Add(Level.GetKey(board, theirs)))
            {
                misses++;
                continue;
            }
            misses = 0;
            var stones = (like with { Board = board, Theirs = theirs }).Stones;
            boards.Add((board, theirs, Math.Min(chapter.FindTarget((int)MathF.Round((float)like.Target * stones / like.Stones), stones), like.IsBoss ? MostBossTarget : MostTarget)));
        }
        return boards;

        string Vary(string board)
        {
            var pits = board.ToCharArray();
            if (chance.Next(2) == 0) Array.Reverse(pits);
            for (var i = chance.Next(1, 4) + boards.Count + misses / Patience; i > 0; i--)
            {
                var from = chance.Next(pits.Length);
                var to = chance.Next(pits.Length);
                if (chance.Next(2) == 0) (pits[from], pits[to]) = (pits[to], pits[from]);
                else if (from != to && pits[from] != '0') (pits[from], pits[to]) = (Add(pits[from], -1), Add(pits[to], 1));
            }
            for (var i = 2 * boards.Count; i > 0 && Level.ReadPits(new(pits)).Sum() > RichSide; i--)
            {
                var fullest = Array.IndexOf(pits, pits.Max());
                pits[fullest] = Add(pits[fullest], -1);
            }
            return new(pits);
        }

        static char Add(char digit, int stones) => (digit, stones) switch { ('9', 1) => 'A', ('A', -1) => '9', _ => (char)(digit + stones) };
    }

    private static Level Find(int stretch, int position) => Itinerary.Handmade[(FirstStretch + stretch % Stretches) * 10 + position];
}
