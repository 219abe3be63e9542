using Stagix;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>A bar of a <see cref="BarMeter"/> that is either shown or hidden.</summary>
internal sealed class SimpleBarDisplay : Stagelet, BarMeter.Bar
{
    public required Stagenode Bar { get; init; }

    public Callback OnShowAnimated() => Callback.Instant;

    public Callback OnHideAnimated() => Callback.Instant;

    public void OnShow() => Bar.Active = true;

    public void OnHide() => Bar.Active = false;

    public void OnUpdate(int index, int amount) { }
}

/// <summary>A bar whose appearance depends on its distance from the last full bar.</summary>
internal sealed class SimpleOffsetBarDisplay : Stagelet, BarMeter.Bar
{
    /// <param name="Distance">The distance from the last full bar. 0 is that bar itself, 1 the next one.</param>
    public sealed record Offset(int Distance, Stagenode? Panel);

    public required IReadOnlyList<Offset> Offsets { get; init; }

    public Callback OnShowAnimated() => Callback.Instant;

    public Callback OnHideAnimated() => Callback.Instant;

    public void OnShow() { }

    public void OnHide() { }

    public void OnUpdate(int index, int amount)
    {
        // Show the panel for the bar's distance or, if there is none, for the next smaller one that has a panel.
        var distance = index - amount;
        var shown = Offsets.Where(offset => offset.Distance <= distance).MaxBy(static offset => offset.Distance)
            ?? Offsets.MinBy(static offset => offset.Distance);
        foreach (var offset in Offsets) offset.Panel?.Active = offset.Panel == shown!.Panel;
    }
}

internal static class BarMeterExtensions
{
    extension(BarMeter meter)
    {
        /// <summary>Hides one of several bars that the caller hides one after another. The first call already counts them all as hidden.</summary>
        public void HideBars(Stagenode bar, bool animated)
        {
            meter.ShowingBars.Clear();
            BarMeter.Hide(bar, animated);
        }
    }
}
