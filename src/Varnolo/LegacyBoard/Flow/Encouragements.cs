using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Praise for a good move, and the points that the player gets when it's shown.</summary>
internal readonly record struct Praise(CombinedText Words, int Points);

/// <summary>Praises the player, either for a single move or for all their moves until the opponent's turn.</summary>
internal sealed class Encouragements
{
    private static readonly Merit
        Loop = new(Phrases.PraiseLoop, Threshold: 1, Points: 3),
        Pillage = new(Phrases.PraisePillage, Threshold: 10, Points: 3),
        Spender = new(Phrases.PraiseSpender, Threshold: 5, Points: 3),
        ExtraTurns = new(Phrases.PraiseTurns, Threshold: 2, Points: 3),
        Brilliant = new(Phrases.PraiseBrilliant, Threshold: 15, Points: 5) { IncludesCount = false },
        BigCapture = new(Phrases.PraiseCapture, Threshold: 6, Points: 3) { IncludesCount = false },
        HugeCapture = new(Phrases.PraiseHugeCapture, Threshold: 12, Points: 5) { IncludesCount = false };

    /// <summary>The number of stones in the player's store when their turn began, or null if it's the opponent's turn.</summary>
    private int? _storeAtStart;
    private int _spentStones, _extraTurns;

    public event Action<Praise>? OnAnnounce;

    public void Begin()
    {
        _storeAtStart = null;
        _spentStones = 0;
        _extraTurns = 0;
    }

    /// <summary>Called when either player's turn begins. The same player may have several in a row.</summary>
    /// <param name="playersStore">The number of stones in the local player's store, even if it's the opponent's turn.</param>
    public void BeginTurn(bool isPlayersTurn, int playersStore)
    {
        if (!isPlayersTurn)
        {
            PraiseTurns(playersStore);
        }
        else if (_storeAtStart != null)
        {
            _extraTurns++;
        }
        else
        {
            _storeAtStart = playersStore;
            _spentStones = 0;
            _extraTurns = 0;
        }
    }

    /// <summary>Praises the player for all their moves since the opponent's last turn.</summary>
    private void PraiseTurns(int playersStore)
    {
        if (_storeAtStart is not { } storeAtStart) return;
        _storeAtStart = null;
        var gainedStones = playersStore - storeAtStart;
        AnnounceFirst((Brilliant, gainedStones), (Pillage, gainedStones));
        AnnounceFirst((ExtraTurns, _extraTurns));
        AnnounceFirst((Spender, _spentStones));
    }

    public void AnnounceBrilliantMove() => AnnounceFirst((Brilliant, Brilliant.Threshold));

    /// <summary>Called when the player has moved.</summary>
    public void OnMoved(IReadOnlyList<BoardStep> steps)
    {
        foreach (var step in steps)
            switch (step.Kind)
            {
                case BoardStepKind.Payment:
                    _spentStones += step.Transfers.Sum(static transfer => transfer.Count);
                    break;
                case BoardStepKind.Sow:
                    AnnounceFirst((Loop, step.Transfers.Count(static transfer => transfer.To == transfer.From)));
                    break;
                case BoardStepKind.FreeTurn:
                    // No points, because the move itself has already earned them.
                    OnAnnounce?.Invoke(new Praise(Phrases.BoardExtraMove, Points: 0));
                    break;
                case BoardStepKind.Capture:
                    var stones = step.Transfers.Sum(static transfer => transfer.Count);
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

    /// <summary>A reason for praise once a count reaches the threshold. Each unit above it earns one more point.</summary>
    private sealed record Merit(CombinedText Comment, int Threshold, int Points)
    {
        public bool IncludesCount { get; init; } = true;

        public Praise Praise(int count)
        {
            var words = IncludesCount ? Phrases.PraiseCount(Comment, count) : Comment;
            return new Praise(words, Points + count - Threshold);
        }
    }
}
