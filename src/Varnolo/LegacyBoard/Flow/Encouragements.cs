using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Praise for a good move, and the points that the player gets when it's shown.</summary>
internal readonly record struct Praise(CombinedText Words, int Points);

/// <summary>Finds praise for the player, either for a single move or for everything from their first move to the opponent's turn.</summary>
internal sealed class Encouragements
{
    private static readonly Merit
        Loop = new(Phrases.PraiseLoop, Threshold: 1, Points: 3),
        Pillage = new(Phrases.PraisePillage, Threshold: 10, Points: 3),
        Squander = new(Phrases.PraiseSpender, Threshold: 5, Points: 3),
        TableHogging = new(Phrases.PraiseTurns, Threshold: 2, Points: 3),
        Brilliant = new(Phrases.PraiseBrilliant, Threshold: 15, Points: 5) { TellsCount = false },
        BigCapture = new(Phrases.PraiseCapture, Threshold: 6, Points: 3) { TellsCount = false },
        HugeCapture = new(Phrases.PraiseHugeCapture, Threshold: 12, Points: 5) { TellsCount = false };

    private int? _storeBefore;
    private int _spent, _turns;

    public event Action<Praise>? OnAnnounce;

    public void Begin()
    {
        _storeBefore = null;
        _spent = 0;
        _turns = 0;
    }

    /// <summary>Called when a turn begins. The same player may have several in a row.</summary>
    public void BeginTurn(bool isPlayer, int store)
    {
        if (isPlayer)
        {
            if (_storeBefore == null)
            {
                _storeBefore = store;
                _spent = 0;
                _turns = 0;
            }
            else _turns++;
            return;
        }
        if (_storeBefore is not { } before) return;
        _storeBefore = null;
        AnnounceFirst((Brilliant, store - before), (Pillage, store - before), (TableHogging, _turns), (Squander, _spent));
    }

    public void AnnounceBrilliantMove() => AnnounceFirst((Brilliant, Brilliant.Threshold));

    /// <summary>Called when the player has moved.</summary>
    public void Tell(IReadOnlyList<BoardStep> steps)
    {
        foreach (var step in steps)
            switch (step.Kind)
            {
                case BoardStepKind.Payment: _spent += step.Transfers.Sum(static way => way.Count); break;
                case BoardStepKind.Sow: AnnounceFirst((Loop, step.Transfers.Count(static way => way.To == way.From))); break;
                // No points, because the move itself has already earned them.
                case BoardStepKind.FreeTurn: OnAnnounce?.Invoke(new(Phrases.BoardExtraMove, 0)); break;
                case BoardStepKind.Capture:
                    var stones = step.Transfers.Sum(static way => way.Count);
                    AnnounceFirst((HugeCapture, stones), (BigCapture, stones));
                    break;
            }
    }

    /// <summary>Announces only the first merit that applies.</summary>
    private void AnnounceFirst(params ReadOnlySpan<(Merit Merit, int Count)> merits)
    {
        foreach (var (merit, count) in merits)
        {
            if (count < merit.Threshold) continue;
            OnAnnounce?.Invoke(merit.Praise(count));
            return;
        }
    }

    /// <summary>A reason for praise from a threshold on. Each unit above it earns one more point.</summary>
    private sealed record Merit(CombinedText Comment, int Threshold, int Points)
    {
        public bool TellsCount { get; init; } = true;

        public Praise Praise(int count) => new(TellsCount ? Phrases.PraiseCount(Comment, count) : Comment, Points + count - Threshold);
    }
}
