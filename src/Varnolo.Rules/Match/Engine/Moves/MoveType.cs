namespace Varnolo.Match.Engine;

/// <summary>The types of moves. Everything that happens in a match is a move.</summary>
public static class MoveType
{
    /// <summary>Not a type of move: listeners use it to be notified of every move.</summary>
    public const string All = "All";

    // Made by players.
    public const string Sow = "Sow";
    public const string Boost = "Boost";
    public const string Inventory = "Inventory";
    public const string KeepPlaying = "KeepPlaying";
    public const string AbortMatch = "AbortMatch";
    public const string VictoryCheat = "VictoryCheat";

    // Made by the engine as the match progresses.
    public const string StartMatch = "StartMatch";
    public const string StartRound = "StartRound";
    public const string StartTurn = "StartTurn";
    public const string TurnTimedOut = "TurnTimedOut";
    public const string EndTurn = "EndTurn";
    public const string EndRound = "EndRound";
    public const string EndMatch = "EndMatch";

    // Made by the rules.
    public const string Capture = "Capture";
    public const string ExtraMove = "ExtraMove";
    public const string ContinueMove = "ContinueMove";
    public const string EmptyBoardSide = "EmptyBoardSide";
    public const string ScoreVictory = "ScoreVictory";
    public const string ScoreDraw = "ScoreDraw";

    /// <summary>The name of a rule that changes inventories and doesn't record a move.</summary>
    public const string ResetTakeOne = "ResetTakeOne";

    // Reserved names. Nothing makes these moves.
    public const string Cheat = "Cheat";
    public const string Hazard = "Hazard";
}

public static class MoveOwner
{
    /// <summary>The player id of moves that no player makes.</summary>
    public const string SystemId = "System";
}
