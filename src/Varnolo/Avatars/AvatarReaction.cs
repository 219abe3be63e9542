using Varnolo.Art.Avatars;
using Varnolo.Match.Engine;

namespace Varnolo.Avatars;

/// <summary>
/// Makes the opponent's face react to the match: thinking when their turn begins, pleased when they gain many stones,
/// angry when the player does.
/// </summary>
public sealed class AvatarReaction : IMoveListener
{
    private const int ConfidentThreshold = 5, AngryThreshold = 5;
    private const int PlayerStore = 6, OpponentStore = 13, Slots = 14;
    private const string ConfidentTag = Expressions.Taunt, AngryTag = Expressions.Angry, ThinkingTag = Expressions.Think;

    private readonly IAvatarService? _avatarService;
    private int _lastPlayerScore, _lastOpponentScore;
    private string _playerId = "", _opponentId = "";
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
            case StartTurnMoveData turn: OnTurnChanged(turn.TurnPlayerId); break;
            case ContinueMoveData turn: OnTurnChanged(turn.TurnPlayerId); break;
            case ExtraMoveData turn: OnTurnChanged(turn.TurnPlayerId); break;
            case SowMoveData or CaptureMoveData: CheckScoreChanges(processedMove.ResultingBoardState); break;
            case EndRoundMoveData: OnRoundEnd(processedMove.ResultingBoardState); break;
        }
        // Update the scores after every move, so that stones from a new round or a purchase don't count as gains.
        if (TryCount(processedMove.ResultingBoardState, out var player, out var opponent))
        {
            _lastPlayerScore = player;
            _lastOpponentScore = opponent;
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

    private void CheckScoreChanges(BoardStateData? board)
    {
        if (!TryCount(board, out var player, out var opponent)) return;
        var playerGain = player - _lastPlayerScore;
        var opponentGain = opponent - _lastOpponentScore;
        Log.Info($"[AvatarReaction] Score change - Player: {playerGain} (total: {player}), Opponent: {opponentGain} (total: {opponent})");
        if (opponentGain >= ConfidentThreshold) PlayReaction(ConfidentTag, "Confident");
        else if (playerGain >= AngryThreshold) PlayReaction(AngryTag, "Angry");
    }

    private void OnRoundEnd(BoardStateData? board)
    {
        if (!TryCount(board, out var player, out var opponent)) return;
        Log.Info($"[AvatarReaction] Round ended - Player: {player}, Opponent: {opponent}");
        if (player < opponent)
        {
            PlayReaction(ConfidentTag, "Confident");
            Log.Info("[AvatarReaction] Opponent won round, playing confident reaction");
        }
        else if (opponent < player)
        {
            PlayReaction(AngryTag, "Angry");
            Log.Info("[AvatarReaction] Player won round, opponent angry reaction");
        }
    }

    private static bool TryCount(BoardStateData? board, out int player, out int opponent)
    {
        player = 0;
        opponent = 0;
        if (board?.Slots is not { Length: Slots } slots) return false;
        player = slots[PlayerStore].GetStoneCount();
        opponent = slots[OpponentStore].GetStoneCount();
        return true;
    }

    // An error here must not stop the move. The only loss is a facial expression.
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
