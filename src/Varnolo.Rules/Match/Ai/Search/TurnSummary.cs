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
    Won = 1 << 4,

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
/// <param name="ExtraMovePit">
/// The position of the pit that earned the first extra move, counted along its side from 0. Also 0 if that move didn't directly follow a sow, as after a draw.
/// </param>
internal readonly record struct TurnSummary(TurnEvents Events, bool IsOwn, bool GoesOn, byte ExtraMovePit = 0)
{
    /// <summary>The searching player's turn before its first move.</summary>
    public static readonly TurnSummary Start = new(TurnEvents.None, IsOwn: true, GoesOn: true);

    public bool Has(TurnEvents events) => (Events & events) != 0;

    /// <summary>Whether the searching player moves next: their own turn goes on, or the opponent's has ended.</summary>
    public bool IsOwnNext => IsOwn == GoesOn;

    public static TurnSummary Of(TurnData turn, string? player)
    {
        var events = TurnEvents.None;
        var extraMovePit = 0;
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
                    if (isFirstExtraMove && previousMove is SowMoveData sow) extraMovePit = GetPositionOnSide(sow.SlotIndex);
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
        if (winner != null && winner == player) events |= TurnEvents.Won;
        var goesOn = turn.Moves is [.., { MoveType: MoveType.ExtraMove or MoveType.ContinueMove }];
        return new TurnSummary(events, IsOwn: turn.TurnPlayerId == player, goesOn, (byte)extraMovePit);
    }

    /// <summary>The position of a pit along its side, from 0 to 5.</summary>
    public static int GetPositionOnSide(int pit) => pit % BoardStateData.SlotsPerSide;
}
