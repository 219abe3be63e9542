using System.Numerics;
using Stagix;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>The boosts that a player brings to a duel, side by side.</summary>
/// <param name="boosts">The boosts' IDs, as used in matches.</param>
internal sealed class DuelPlayerPowerupsDisplay(IReadOnlyList<string> boosts) : Widget
{
    private const float Side = 96, Gap = 16;

    public override Vector2 PreferredSize => new(4 * (Side + Gap), Side);

    protected override void Build()
    {
        BoostKind[] kinds = [.. boosts.Select(BoostKind.Find).OfType<BoostKind>()];
        for (var i = 0; i < kinds.Length; i++)
        {
            var x = (i - (kinds.Length - 1) / 2f) * (Side + Gap);
            Node.Add(new Stagenode("Boost", Rect.Around(x, 0, Side, Side)) { new Picture(kinds[i].Tile) });
        }
    }
}
