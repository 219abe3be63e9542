using Varnolo.Art.Avatars;
using Varnolo.Match.Engine;

namespace Varnolo.Avatars;

/// <summary>
/// Makes the opponent's face react to the match: thoughtful when their turn begins, pleased when they gain many stones or win a round, and angry when the
/// player does.
/// </summary>
public sealed class AvatarReaction : IMoveListener
{
    /// <summary>How many stones the opponent must gain with one move to look confident.</summary>
    private const int ConfidentThreshold = 5;

    /// <summary>How many stones the player must gain with one move to make the opponent angry.</summary>
    private const int AngryThreshold = 5;
    private const int PlayerStore = 6, OpponentStore = 13, Slots = 14;
    private const string ConfidentTag = Expressions.Taunt, AngryTag = Expressions.Angry, ThinkingTag = Expressions.Think;

    private readonly IAvatarService? _avatarService;
    private int _lastPlayerScore, _lastOpponentScore;
    private string _playerId = "", _opponentId = "";

    /// <summary>Whether it's the opponent's turn. In duels, they can also be a person.</summary>
    private bool _isAiThinking;

    public AvatarReaction(IVarnoloCoreService varnoloCoreService, IAvatarService? avatarService)
    {
        _avatarService = avatarService;
        varnoloCoreService.RegisterMoveListener(this);
        Log.Info($"[AvatarReaction] Registered as IMoveListener with thresholds - Confident: {ConfidentThreshold}, Angry: {AngryThreshold}");
    }

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData start: OnStartMatch(start.MatchParameters); break;
            case IPlayerToMove next: OnTurnChanged(next.TurnPlayerId); break;
            case SowMoveData or CaptureMoveData: CheckScoreChanges(processedMove.ResultingBoardState); break;
            case EndRoundMoveData: OnRoundEnd(processedMove.ResultingBoardState); break;
        }
        // Update the scores after every move, so that stones from a new round or a purchase don't count as gains.
        if (TryGetScores(processedMove.ResultingBoardState, out var playerScore, out var opponentScore))
        {
            _lastPlayerScore = playerScore;
            _lastOpponentScore = opponentScore;
        }
    }

    private void OnStartMatch(MatchParameters parameters)
    {
        _playerId = parameters.PlayerId ?? "";
        _opponentId = parameters.OpponentId ?? "";
        _isAiThinking = false;
        Log.Info($"[AvatarReaction] Match started - Player: {_playerId}, Opponent: {_opponentId}");
    }

    private void OnTurnChanged(string? turnPlayerId)
    {
        var wasThinking = _isAiThinking;
        _isAiThinking = turnPlayerId == _opponentId;
        if (wasThinking || !_isAiThinking) return;
        PlayReaction(ThinkingTag, "Thinking");
        Log.Info("[AvatarReaction] AI started thinking, playing thinking reaction");
    }

    /// <summary>Makes the opponent react if either player has gained many stones since the previous move.</summary>
    private void CheckScoreChanges(BoardStateData? board)
    {
        if (!TryGetScores(board, out var playerScore, out var opponentScore)) return;
        var playerGain = playerScore - _lastPlayerScore;
        var opponentGain = opponentScore - _lastOpponentScore;
        Log.Info($"[AvatarReaction] Score change - Player: {playerGain} (total: {playerScore}), Opponent: {opponentGain} (total: {opponentScore})");
        if (opponentGain >= ConfidentThreshold) PlayReaction(ConfidentTag, "Confident");
        else if (playerGain >= AngryThreshold) PlayReaction(AngryTag, "Angry");
    }

    private void OnRoundEnd(BoardStateData? board)
    {
        if (!TryGetScores(board, out var playerScore, out var opponentScore)) return;
        Log.Info($"[AvatarReaction] Round ended - Player: {playerScore}, Opponent: {opponentScore}");
        if (playerScore < opponentScore)
        {
            PlayReaction(ConfidentTag, "Confident");
            Log.Info("[AvatarReaction] Opponent won round, playing confident reaction");
        }
        else if (opponentScore < playerScore)
        {
            PlayReaction(AngryTag, "Angry");
            Log.Info("[AvatarReaction] Player won round, opponent angry reaction");
        }
    }

    private static bool TryGetScores(BoardStateData? board, out int playerScore, out int opponentScore)
    {
        playerScore = 0;
        opponentScore = 0;
        if (board?.Slots is not { Length: Slots } slots) return false;
        playerScore = slots[PlayerStore].StoneCount;
        opponentScore = slots[OpponentStore].StoneCount;
        return true;
    }

    // Plays an expression on the opponent's face. It interrupts the previous one: after a capture, for example, the opponent begins to think before their
    // anger has ended. Catches all errors, because a missing expression must not stop the move.
    private void PlayReaction(string type, string name)
    {
        try
        {
            if (_avatarService?.PlayerAvatarSet?.OpponentAvatar.AvatarControl?.ExpressionManager is not { } face)
            {
                Log.Warning($"[AvatarReaction] Cannot play {name} reaction - avatar components not available");
                return;
            }
            face.Play(type);
            Log.Info($"[AvatarReaction] Played {name} reaction with tag: {type}");
        }
        catch (Exception exception)
        {
            Log.Error($"[AvatarReaction] Error playing {name} reaction: {exception.Message}");
        }
    }
}
