/*
 * Drives one Shaker, which Awake adds to its own node, from two sources. Boosts shake the board as
 * soon as their move arrives in OnMove, while extra moves and captures wait for the landing
 * service to report the stones.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Boards.Effects;

/// <summary>Shakes the board for extra moves, captures and boosts.</summary>
internal sealed partial class TransformShakeController : MatchFollower
{
    private readonly Shaker _shaker = new();

    [Injected] private partial IStoneLandingService StoneLandingService { get; }

    public override void OnMove(ProcessedMove processedMove)
    {
        // Boosts without an entry in Shaker.Boosts cause no shake.
        if (processedMove.MovePlayed.MoveData is not BoostMoveData { BoostType: { } boost }) return;
        if (Shaker.Boosts.TryGetValue(boost, out var shake)) _shaker.Jolt(shake);
    }

    protected override void Awake()
    {
        base.Awake();
        Node.Add(_shaker);
    }

    protected override void StartFollowing() =>
        Own(
            StoneLandingService.ListenToExtraMoveLandings(() => _shaker.Jolt(Shaker.ExtraMove)),
            StoneLandingService.ListenToCaptureLandings(() => _shaker.Jolt(Shaker.Capture)));
}
