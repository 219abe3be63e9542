using Stagix;
using Varnolo.Boards.Stones.Moves;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Boards.Stones;

/// <summary>
/// Animates the moves of a match one at a time, waiting until all stones are at rest. Until then, the match holds back its next moves. After a move, the stones
/// on the screen are compared with those of the match.
/// </summary>
internal sealed partial class StoneEntityAgentController(StoneEntityAgentPool agentPool, BoardController boardController) : MatchFollower
{
    private const int StonesInPool = 150;

    private readonly StoneAnimator _animator = new(boardController, agentPool);
    private readonly Queue<ProcessedMove> _pendingMoves = new();

    [Injected] private partial IStoneLandingService StoneLandingService { get; }

    private StoneMoveRegistry? _stoneMoveRegistry;
    private ProcessedMove? _lastMovePlayed;
    private bool _isPlaying;

    public override bool IsBusy => _isPlaying;

    public override void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData start:
                BeginMatch(start.MatchParameters);
                break;
            // A match that was aborted in the middle of a move must not block the next match.
            case EndMatchMoveData:
                StopPlaying();
                break;
            default:
                _pendingMoves.Enqueue(processedMove);
                break;
        }
    }

    /// <summary>Ends the current move and puts all stones into their slots at once.</summary>
    public void Settle()
    {
        if (_lastMovePlayed != null) boardController.RebuildStones(_lastMovePlayed.ResultingBoardState, agentPool);
    }

    protected override void StartFollowing()
    {
        StoneLandingService.RegisterStoneLandingSource(agentPool);
        Own(new Subscription(() => StoneLandingService.UnregisterStoneLandingSource(agentPool)));
        agentPool.InitializePool(StonesInPool);
        _stoneMoveRegistry = new(_animator);
    }

    protected override void Update()
    {
        if (_stoneMoveRegistry == null) return;
        var areStonesAtRest = agentPool.UpdateAgents();
        if (!areStonesAtRest) return;
        if (_pendingMoves.TryDequeue(out var move))
        {
            _isPlaying = true;
            _lastMovePlayed = move;
            var isCorrection = move.MovePlayed.MoveData is ContinueMoveData { IsCorrection: true };
            if (isCorrection) boardController.RebuildStones(move.ResultingBoardState, agentPool);
            else _stoneMoveRegistry.HandleMove(move);
        }
        else if (_isPlaying)
        {
            _isPlaying = false;
            ValidateVisualization(_lastMovePlayed!);
        }
    }

    private void StopPlaying()
    {
        _pendingMoves.Clear();
        _isPlaying = false;
    }

    private void BeginMatch(MatchParameters parameters)
    {
        StopPlaying();
        _lastMovePlayed = null;
        agentPool.ReleaseAllAgents();
        agentPool.SetMatchStoneSkins(parameters.PlayerStoneSkin, parameters.OpponentStoneSkin);
        _animator.Speed = VarnoloCoreService.GetStoneSpeed();
    }

    /// <summary>Compares the stones on the screen with those of the match, and corrects them if they differ.</summary>
    private void ValidateVisualization(ProcessedMove move)
    {
        if (boardController.ValidateBoardStateVisualization(move.ResultingBoardState, out var error)) return;
        Log.Error($"{move.MoveType}: Validation failed. Attempting to fix discrepancies...\n{error}");
        boardController.FixVisualizationDiscrepancies(move.ResultingBoardState, agentPool);
        if (boardController.ValidateBoardStateVisualization(move.ResultingBoardState, out error))
        {
            Log.Error($"{move.MoveType}: Successfully fixed validation discrepancies.");
            return;
        }
        Log.Error($"{move.MoveType}: Failed to fix validation discrepancies:\n{error}");
        boardController.RebuildStones(move.ResultingBoardState, agentPool);
    }
}
