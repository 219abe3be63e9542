namespace Levels.Journey;

/// <summary>
/// Creates the levels after the handmade ones, in recurring chapters of ten. Each chapter bases its boards on one handmade group of ten
/// levels and its opponents' boosts on another. No two levels have the same board, not even mirrored.
/// </summary>
static class Recipe
{
    public const int FirstLevel = 201, LastLevel = 1000;

    private const int BoardsPerLevel = 8, ManyStones = 24, MaxTarget = 24, MaxBossTarget = 18, MissesPerExtraMove = 500;

    /// <summary>The targets to try, in percent of the usual one. If one side gets far ahead on every board, a lower target ends the round sooner.</summary>
    public static readonly int[] Targets = [100, 80, 60];

    /// <summary>The handmade groups of ten levels that are worth repeating: all but the first steps and the lessons with boosts.</summary>
    private const int FirstGroup = 4, GroupCount = 16;

    /// <summary>
    /// Levels that skip the next board in turn, because a sprint on it would be won with the first sow. The values are the levels whose
    /// boards they use instead.
    /// </summary>
    private static readonly Dictionary<int, int> Exceptions = new() { [229] = 99, [349] = 129 };

    /// <summary>
    /// Further exceptions, for levels whose rounds still ended too early on every board. The boards originally found for them stay
    /// reserved, so that all other levels keep theirs.
    /// </summary>
    private static readonly Dictionary<int, int> LateExceptions = new() { [227] = 129, [229] = 82, [585] = 82, [707] = 146, [828] = 82, [888] = 142 };

    private static readonly HashSet<string> KnownBoards = [.. Itinerary.Handmade.Select(static level => Level.GetKey(level.Board, level.Theirs))];

    public static readonly Level[] Levels = [.. Enumerable.Range(FirstLevel, LastLevel - FirstLevel + 1).Select(Create)];

    private static Level Create(int number)
    {
        var group = (number - 1) / 10;
        var position = (number - 1) % 10;
        var repetition = group / GroupCount;
        var chapter = Chapter.Of(number);

        var boardSource = Exceptions.TryGetValue(number, out var source) ? Itinerary.Handmade[source - 1] : Find(group * 5, position);
        var boostSource = Find(group * 3 + repetition * 2 + 1, position);
        if (number == LastLevel)
        {
            boardSource = Itinerary.Handmade[^1];
            boostSource = boardSource;
        }
        var boards = FindBoards(number, boardSource, chapter);
        return new(number, $"{chapter.Id}: board like level {boardSource.Number}, boosts like level {boostSource.Number}")
        {
            Target = boards[0].Target,
            Board = boards[0].Board,
            Theirs = boards[0].Theirs,
            Boards = [.. Targets.SelectMany(share => boards.Select(board => board with { Target = board.Target * share / 100 }))],
            Starts = boardSource.Starts,
            Boosts = boostSource.Boosts,
            Style = position < 9 ? Faces.GetStyle(number) : boardSource.Style,
            Boss = boardSource.Boss,
        };
    }

    /// <summary>
    /// Applies the late exceptions. This happens after all other boards have
    /// been found, so that no other level loses the board that it was tuned on.
    /// </summary>
    public static Level ApplyLateException(Level level) => !LateExceptions.TryGetValue(level.Number, out var source) ? level : level with
    {
        Note = $"{level.Chapter.Id}: board like level {source}",
        Boards = FindBoards(level.Number, Itinerary.Handmade[source - 1], level.Chapter),
    };

    /// <summary>
    /// Returns unused variations of a board, the most similar ones first. On boards with many stones, one side soon gets far ahead, so each variation has fewer
    /// stones than the one before.
    /// </summary>
    public static List<(string Board, string? Theirs, int Target)> FindBoards(int number, Level source, Chapter chapter)
    {
        var random = new Random(number);
        List<(string Board, string? Theirs, int Target)> boards = [];
        var misses = 0;
        while (boards.Count < BoardsPerLevel)
        {
            var board = Vary(source.Board);
            var theirs = source.Theirs == null ? null : Vary(source.Theirs);
            if (!KnownBoards.Add(Level.GetKey(board, theirs)))
            {
                misses++;
                continue;
            }
            misses = 0;

            // The target changes in proportion to the stones on the board.
            var stones = (source with { Board = board, Theirs = theirs }).Stones;
            var usualTarget = (int)MathF.Round((float)source.Target * stones / source.Stones);
            var maxTarget = source.IsBoss ? MaxBossTarget : MaxTarget;
            var target = Math.Min(chapter.FindTarget(usualTarget, stones), maxTarget);
            boards.Add((board, theirs, target));
        }
        return boards;

        string Vary(string board)
        {
            var pits = board.ToCharArray();
            if (random.Next(2) == 0) Array.Reverse(pits);
            var changes = random.Next(1, 4) + boards.Count + misses / MissesPerExtraMove;
            for (var i = 0; i < changes; i++)
            {
                var from = random.Next(pits.Length);
                var to = random.Next(pits.Length);
                if (random.Next(2) == 0) (pits[from], pits[to]) = (pits[to], pits[from]);
                else if (from != to && pits[from] != '0') (pits[from], pits[to]) = (Add(pits[from], -1), Add(pits[to], 1));
            }
            for (var i = 0; i < 2 * boards.Count; i++)
            {
                var stones = Level.ReadPits(new string(pits)).Sum();
                if (stones <= ManyStones) break;
                var fullest = Array.IndexOf(pits, pits.Max());
                pits[fullest] = Add(pits[fullest], -1);
            }
            return new(pits);
        }

        static char Add(char digit, int stones) => (digit, stones) switch { ('9', 1) => 'A', ('A', -1) => '9', _ => (char)(digit + stones) };
    }

    private static Level Find(int group, int position) => Itinerary.Handmade[(FirstGroup + group % GroupCount) * 10 + position];
}
