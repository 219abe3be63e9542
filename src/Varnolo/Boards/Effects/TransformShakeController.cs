using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Boards.Effects;

/// <summary>Jolts the board when something strikes it. Only its picture moves, never the board itself.</summary>
public sealed partial class TransformShakeController : MatchFollower
{
    /// <param name="Intensity">In canvas pixels.</param>
    /// <param name="Duration">In seconds.</param>
    private readonly record struct Shake(float Intensity, float Duration);

    private static readonly Shake ExtraMove = new(30, .2f), Capture = new(50, .3f);

    private static readonly Dictionary<string, Shake> Boosts = new()
    {
        [BoostType.Incinerate] = new(60, .4f),
        [BoostType.BackOne] = new(20, .25f),
        [BoostType.Swap] = new(20, .3f),
        [BoostType.TakeOne] = new(20, .2f),
    };

    [Injected] private partial IStoneLandingService StoneLandingService { get; }

    private Shake _shake;
    private float _elapsed;

    public override void OnMove(ProcessedMove processedMove)
    {
        if (processedMove.MovePlayed.MoveData is BoostMoveData { BoostType: { } type } && Boosts.TryGetValue(type, out var shake)) Start(shake);
    }

    protected override void Update()
    {
        if (_shake == default) return;
        if (_elapsed >= _shake.Duration)
        {
            (_shake, Node.DrawOffset) = (default, default);
            return;
        }
        var strength = 1 - Curve.EaseInOut.Evaluate(_elapsed / _shake.Duration);
        Node.DrawOffset = new(0, CoreU.CosmeticRandom(-1, .2f) * strength * _shake.Intensity / Canvas.PixelsPerUnit);
        _elapsed += Stage.Clock.Delta;
    }

    protected override void StartFollowing() =>
        Own(StoneLandingService.ListenToExtraMoveLandings(() => Start(ExtraMove)), StoneLandingService.ListenToCaptureLandings(() => Start(Capture)));

    private void Start(Shake shake) => (_shake, _elapsed) = (shake, 0);
}
