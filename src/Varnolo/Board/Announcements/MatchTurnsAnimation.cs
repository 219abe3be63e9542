/*
 * Switches the two turn panels as moves arrive. Init registers with the core service; moves then
 * reach OnMove, which chooses a panel, or null for none, and leaves the switching to Show.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Engine.Moves;

namespace Varnolo.Board.Announcements;

/// <summary>Shows whose turn it is: one panel for each player, at most one at a time.</summary>
public sealed class MatchTurnsAnimation : StageletServiceReceiver, IMoveListener
{
    private IVarnoloCoreService _varnoloCoreService = null!;
    private bool _isRegistered;

    public required Stagenode TurnPanelPlayer { get; init; }
    public required Stagenode TurnPanelOpponent { get; init; }

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _varnoloCoreService);

    public async Task Init()
    {
        await _varnoloCoreService.Initialize();
        _varnoloCoreService.RegisterMoveListener(this);
        // Set only after registering, so that OnDestroy skips the unregistering if Init never got
        // this far.
        _isRegistered = true;
        Show(null);
    }

    public void OnMove(ProcessedMove processedMove)
    {
        // A match start or round end clears the display. Other moves, and a turn start without
        // match parameters, leave it as it was.
        if (processedMove.MovePlayed.MoveData is StartMatchMoveData or EndRoundMoveData) Show(null);
        else if (processedMove.MovePlayed.MoveData is StartTurnMoveData turn && _varnoloCoreService.TryGetMatchParameters(out var parameters))
            Show(turn.TurnPlayerId == parameters.PlayerId ? TurnPanelPlayer : TurnPanelOpponent);
    }

    protected override void OnDestroy()
    {
        if (_isRegistered) _varnoloCoreService.UnregisterMoveListener(this);
    }

    private void Show(Stagenode? panel)
    {
        // Null equals neither panel, so it switches both off.
        TurnPanelPlayer.Active = panel == TurnPanelPlayer;
        TurnPanelOpponent.Active = panel == TurnPanelOpponent;
    }
}
