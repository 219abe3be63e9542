/*
 * Draws its node with a random vertical offset that fades out over the duration of a shake. Jolt
 * only stores the shake and restarts the time; Update then moves the drawing each frame.
 * IgnoresShake reads the same DrawOffset in LateUpdate to cancel it for its own node.
 */
using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Effects;

/// <summary>Shakes its node. Only the drawing moves, not the node's position.</summary>
internal sealed class Shaker : Stagelet
{
    /// <param name="Intensity">In canvas pixels.</param>
    /// <param name="Duration">In seconds.</param>
    public readonly record struct Shake(float Intensity, float Duration);

    public static readonly Shake ExtraMove = new(30, .2f), Capture = new(50, .3f);

    public static readonly IReadOnlyDictionary<string, Shake> Boosts = new Dictionary<string, Shake>
    {
        [BoostType.Incinerate] = new(60, .4f),
        [BoostType.BackOne] = new(20, .25f),
        [BoostType.Swap] = new(20, .3f),
        [BoostType.TakeOne] = new(20, .2f),
    };

    private Shake _shake;
    private float _elapsed;

    /// <summary>
    /// Replaces a running shake instead of adding to it, even if the new one is weaker.
    /// </summary>
    public void Jolt(Shake shake)
    {
        _shake = shake;
        _elapsed = 0;
    }

    protected override void Update()
    {
        if (_shake == default) return;
        // Checked before the division below, so a duration of 0 ends the shake at once. The offset
        // is reset here, or the drawing would stay displaced.
        if (_elapsed >= _shake.Duration)
        {
            _shake = default;
            Node.DrawOffset = default;
            return;
        }
        var strength = 1 - Curve.EaseInOut.Evaluate(_elapsed / _shake.Duration);
        Node.DrawOffset = new(0, CoreU.CosmeticRandom(-1, .2f) * strength * _shake.Intensity / Canvas.PixelsPerUnit);
        _elapsed += Stage.Clock.Delta;
    }
}
