using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Finds a word for what the player does well: in one move, or from his first move until the opponent's turn.</summary>
internal sealed class Encouragements
{
    private const int Pillage = 10, Squander = 5, TableHogging = 2, Brilliant = 15, BigCapture = 6, HugeCapture = 12;

    private int? _storeBefore;
    private int _spent, _turns;

    /// <summary>Told what to say.</summary>
    public event Action<CombinedText>? OnAnnounce;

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
        if (store - before >= Brilliant) AnnounceBrilliantMove();
        else if (store - before >= Pillage) OnAnnounce?.Invoke(Phrases.PraisePillage);
        else if (_turns >= TableHogging) OnAnnounce?.Invoke(Phrases.PraiseTurns);
        else if (_spent >= Squander) OnAnnounce?.Invoke(Phrases.PraiseSpender);
    }

    public void AnnounceBrilliantMove() => OnAnnounce?.Invoke(Phrases.PraiseBrilliant);

    /// <summary>The player has moved.</summary>
    public void Tell(IReadOnlyList<BoardStep> steps)
    {
        foreach (var step in steps)
            switch (step.Kind)
            {
                case BoardStepKind.Payment: _spent += step.Transfers.Sum(static way => way.Count); break;
                case BoardStepKind.Sow when Array.Exists(step.Transfers, way => way.To == way.From): OnAnnounce?.Invoke(Phrases.PraiseLoop); break;
                case BoardStepKind.FreeTurn: OnAnnounce?.Invoke(Phrases.BoardExtraMove); break;
                case BoardStepKind.Capture when step.Transfers.Sum(static way => way.Count) is >= BigCapture and var stones:
                    OnAnnounce?.Invoke(stones >= HugeCapture ? Phrases.PraiseHugeCapture : Phrases.PraiseCapture);
                    break;
            }
    }
}
