using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Match.Boosts;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Shows the opponent's powerups beside the board, and highlights the one that's about to be used.</summary>
internal sealed class OpponentPowerupDisplayManager : PowerupBar
{
    private const float ButtonSize = 92;
    private const int MaxButtons = 4;

    public OpponentPowerupDisplayManager(Board board) : base(board, seat: 1) => board.Flow.Bot.UsePowerupListeners.Add(OnUsePowerup);

    public Stagenode Build() => BuildBar(
        "Their boosts",
        Grid.Box(Grid.Margin, 344, ButtonSize, MaxButtons * ButtonSize + (MaxButtons - 1) * Grid.Gap),
        new Vector2(ButtonSize),
        new VerticalGroup { Spacing = Grid.Gap, Align = new(.5f, 0) });

    /// <summary>Highlights a powerup that the opponent is about to use. Returns for how many seconds.</summary>
    private float OnUsePowerup(string powerup)
    {
        if (Find(powerup) is not { Node.ActiveInTree: true } display) return 0;
        display.PlayActivatedAnimation();
        return BoostTouchable.ActivatedSeconds;
    }
}
