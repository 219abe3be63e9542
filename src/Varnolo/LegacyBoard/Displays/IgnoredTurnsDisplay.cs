/*
 * Shows a row of bars through a BarMeter, one for each turn that may still time out.
 * SetTurnsAmount places the meter under this node and has to come before DisplayRemainingTurns,
 * which then lowers the number shown. The nested class builds each bar and colours it.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Lists;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>After the first timeout, shows how many more turns the player can let time out.</summary>
internal sealed class IgnoredTurnsDisplay : Stagelet
{
    private const float BarWidth = 16, BarHeight = 28;

    private readonly BarMeter _barMeter = new(new Stagemold(IgnoredTurnsBarDisplay.Build));

    public Stagenode Build() => new("Ignored turns", Grid.Box(Grid.Margin, 1524, 64, BarHeight)) { new HorizontalGroup { Spacing = 8 }, this };

    public void SetTurnsAmount(int turnsAmount)
    {
        _barMeter.SetParent(Node);
        // Passing the same number twice starts the meter with all its bars showing.
        _barMeter.SetBars(turnsAmount, turnsAmount);
    }

    public void DisplayRemainingTurns(int remainingTurns) => _barMeter.ShowBars(remainingTurns, animated: true);

    /// <summary>A bar for one remaining turn. The fewer turns are left, the redder the bars are.</summary>
    private sealed class IgnoredTurnsBarDisplay : SimpleAnimatedBarDisplay
    {
        private static readonly Clip Leave = new(
            new ClipTrack(ClipProperty.Scale, Curve.Between(1, .2f, .3f, Curve.EaseIn)), new ClipTrack(ClipProperty.Opacity, Curve.Between(1, .2f, .3f)));
        /// <summary>
        /// The order matters because OnUpdate uses the amount as the index.
        /// </summary>
        private static readonly Color[] Colors = [Palette.Opponent, Palette.Sun, Palette.Go];

        private readonly Picture _image = new(SlabArt.Slab(ColorScheme.Cream, SlabArt.Pill, 4));

        public static Stagenode Build()
        {
            var motion = new Animatable(Leave);
            var bar = new IgnoredTurnsBarDisplay { Animatable = motion };
            return new("Bar", Rect.Around(0, 0, BarWidth, BarHeight)) { motion, bar, bar._image };
        }

        /// <summary>
        /// An amount of 1 gives Sun, and 2 or more gives Go because of the clamp. The current alpha
        /// is kept, so recolouring doesn't change how transparent the bar is.
        /// </summary>
        public override void OnUpdate(int index, int amount) => _image.Color = Colors[Math.Clamp(amount, 0, Colors.Length - 1)] with { A = _image.Color.A };
    }
}
