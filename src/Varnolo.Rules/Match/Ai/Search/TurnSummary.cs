using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

[Flags]
internal enum TurnEvents : ushort
{
    None = 0,
    Capture = 1 << 0,
    ExtraMove = 1 << 1,

    /// <summary>The player whose turn it is has reached the target.</summary>
    ScoreVictory = 1 << 2,

    /// <summary>One side has no stones left in its pits.</summary>
    EmptyBoardSide = 1 << 3,

    /// <summary>The searching player has won the round. A draw has no winner.</summary>
    OwnVictory = 1 << 4,

    Incinerate = 1 << 5,
    BackOne = 1 << 6,
    Swap = 1 << 7,
    TakeOne = 1 << 8,

    Over = ScoreVictory | EmptyBoardSide,
    Boost = Incinerate | BackOne | Swap | TakeOne,
    CaptureOrExtraMove = Capture | ExtraMove,
}

/// <summary>The events of a turn so far that matter to bots.</summary>
/// <param name="IsOwn">Whether it's the searching player's turn.</param>
/// <param name="GoesOn">Whether the same player moves again.</param>
/// <param name="ExtraMoveBonus">
/// The bonus for the first extra move: one for each pit by which its sow started nearer to the store than the side's first pit. There is none after a draw.
/// </param>
internal readonly record struct TurnSummary(TurnEvents Events, bool IsOwn, bool GoesOn, byte ExtraMoveBonus = 0)
{
    /// <summary>The searching player's turn before its first move.</summary>
    public static readonly TurnSummary Start = new(TurnEvents.None, IsOwn: true, GoesOn: true);

    public bool Has(TurnEvents events) => (Events & events) != 0;

    /// <summary>Whether the round is decided, but not in the searching player's favour.</summary>
    public bool IsLostOrDrawn => Has(TurnEvents.Over) && !Has(TurnEvents.OwnVictory);

    /// <summary>Whether the searching player moves next: their own turn goes on, or the opponent's has ended.</summary>
    public bool IsOwnNext => IsOwn == GoesOn;

    public static TurnSummary Of(TurnData turn, string? player)
    {
        var events = TurnEvents.None;
        var extraMoveBonus = 0;
        string? winner = null;
        for (var i = 0; i < turn.Moves.Count; i++)
            switch (turn.Moves[i].MovePlayed.MoveData)
            {
                case CaptureMoveData:
                    events |= TurnEvents.Capture;
                    break;
                case ExtraMoveData:
                    var isFirstExtraMove = (events & TurnEvents.ExtraMove) == 0;
                    var previousMove = i > 0 ? turn.Moves[i - 1].MovePlayed.MoveData : null;
                    if (isFirstExtraMove && previousMove is SowMoveData sow) extraMoveBonus = GetExtraMoveBonus(sow.SlotIndex);
                    events |= TurnEvents.ExtraMove;
                    break;
                case BoostMoveData boost:
                    events |= UsableBoost.EventOf(boost.BoostType);
                    break;
                case EmptyBoardSideMoveData emptySide:
                    events |= TurnEvents.EmptyBoardSide;
                    winner ??= emptySide.WinningPlayerId;
                    break;

                // Reaching the target takes precedence over an empty side.
                case ScoreVictoryMoveData victory:
                    events |= TurnEvents.ScoreVictory;
                    winner = victory.WinningPlayerId;
                    break;
            }
        if (winner != null && winner == player) events |= TurnEvents.OwnVictory;
        var goesOn = turn.Moves is [.., { MoveType: MoveType.ExtraMove or MoveType.ContinueMove }];
        return new TurnSummary(events, IsOwn: turn.TurnPlayerId == player, goesOn, (byte)extraMoveBonus);
    }

    /// <summary>Returns the bonus for an extra move from this pit: 0 for the first pit of a side, and 5 for the one next to the store.</summary>
    public static int GetExtraMoveBonus(int pit) => pit % BoardStateData.SlotsPerSide;
}
