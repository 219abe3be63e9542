using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>A word for what the player has done well, and the points that it is worth once he reads it.</summary>
internal readonly record struct Praise(CombinedText Words, int Points);

/// <summary>Finds a word for what the player does well: in one move, or from his first move until the opponent's turn.</summary>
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

    /// <summary>A turn begins. The same player may have another one.</summary>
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

    /// <summary>The player has moved.</summary>
    public void Tell(IReadOnlyList<BoardStep> steps)
    {
        foreach (var step in steps)
            switch (step.Kind)
            {
                case BoardStepKind.Payment: _spent += step.Transfers.Sum(static way => way.Count); break;
                case BoardStepKind.Sow: AnnounceFirst((Loop, step.Transfers.Count(static way => way.To == way.From))); break;
                // The move itself has earned its points.
                case BoardStepKind.FreeTurn: OnAnnounce?.Invoke(new(Phrases.BoardExtraMove, 0)); break;
                case BoardStepKind.Capture:
                    var stones = step.Transfers.Sum(static way => way.Count);
                    AnnounceFirst((HugeCapture, stones), (BigCapture, stones));
                    break;
            }
    }

    /// <summary>One word is enough.</summary>
    private void AnnounceFirst(params ReadOnlySpan<(Merit Merit, int Count)> merits)
    {
        foreach (var (merit, count) in merits)
        {
            if (count < merit.Threshold) continue;
            OnAnnounce?.Invoke(merit.Praise(count));
            return;
        }
    }

    /// <summary>What is praised from a number on. Each one more is worth a point more.</summary>
    private sealed record Merit(CombinedText Comment, int Threshold, int Points)
    {
        public bool TellsCount { get; init; } = true;

        public Praise Praise(int count) => new(TellsCount ? Phrases.PraiseCount(Comment, count) : Comment, Points + count - Threshold);
    }
}
