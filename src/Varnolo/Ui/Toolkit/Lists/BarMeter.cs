using Stagix;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>Shows a number as a row of bars, which are the children of a node.</summary>
/// <param name="mold">Builds another bar when the node has too few.</param>
public sealed class BarMeter(Stagemold? mold = null)
{
    /// <summary>A component on a bar or below it that is notified when the bar changes.</summary>
    public interface Bar
    {
        /// <summary>Initialises the bar with its index. The meter itself never calls this.</summary>
        void OnInitialize(int index);

        Callback OnShowAnimated();
        Callback OnHideAnimated();
        void OnShow();
        void OnHide();

        /// <param name="index">The index of this bar.</param>
        /// <param name="amount">The index of the last bar that is shown, or −1 if none is.</param>
        void OnUpdate(int index, int amount);
    }

    private readonly List<Stagenode> _bars = [];
    private readonly HashSet<Stagenode> _showingBars = [];
    private Stagenode? _parent;

    public void SetParent(Stagenode parent) => _parent = parent;

    public void SetBars(int numberOfBars, int initialBarAmount)
    {
        Initialize(numberOfBars);
        ShowBars(initialBarAmount, animated: false);
    }

    public void Initialize(int amount)
    {
        var parent = _parent ?? throw new InvalidOperationException("[BarMeter] No node for the bars");
        foreach (var child in parent.Children) child.Active = false;
        foreach (var bar in _bars) Hide(bar, animated: false);
        _showingBars.Clear();
        _bars.Clear();
        for (var index = 0; index < amount; index++)
        {
            var bar = index < parent.Children.Count ? parent.Children[index] : CreateBar(parent);
            bar.Active = true;
            _bars.Add(bar);
        }
    }

    public void ShowBars(int numberOfBars, bool animated)
    {
        var count = Math.Min(numberOfBars, _bars.Count);
        for (var index = 0; index < _bars.Count; index++)
        {
            var isShowing = _showingBars.Contains(_bars[index]);
            if (isShowing && index >= count) HideBar(index, animated);
            else if (!isShowing && index < count) ShowBar(index, animated);
            UpdateBar(index, count - 1);
        }
    }

    public void ShowBar(int index, bool animated)
    {
        var bar = _bars[index];
        _showingBars.Add(bar);
        foreach (var display in BarsOn(bar))
        {
            if (animated && bar.ActiveInTree) display.OnShowAnimated();
            else display.OnShow();
        }
    }

    public void HideBar(int index, bool animated)
    {
        _showingBars.Remove(_bars[index]);
        Hide(_bars[index], animated);
    }

    /// <summary>Hides one bar. Afterwards, all bars count as hidden.</summary>
    public void HideBars(Stagenode bar, bool animated)
    {
        _showingBars.Clear();
        Hide(bar, animated);
    }

    public void UpdateBar(int index, int amount)
    {
        foreach (var display in BarsOn(_bars[index])) display.OnUpdate(index, amount);
    }

    private static Bar[] BarsOn(Stagenode bar) => bar.IsDestroyed ? [] : [.. bar.AllBelow<Bar>(onlyActive: false)];

    private static void Hide(Stagenode bar, bool animated)
    {
        foreach (var display in BarsOn(bar))
        {
            if (animated && bar.ActiveInTree) display.OnHideAnimated();
            else display.OnHide();
        }
    }

    private Stagenode CreateBar(Stagenode parent) => mold?.Instantiate(parent) ?? throw new InvalidOperationException("[BarMeter] No mold for the bars");
}

/// <summary>A bar that disappears with a clip, and appears with the same clip reversed.</summary>
public class SimpleAnimatedBarDisplay : Stagelet, BarMeter.Bar
{
    public required Animatable Animatable { get; init; }

    public virtual void OnInitialize(int index) { }

    public virtual Callback OnShowAnimated() => Animatable.PlayReverse();

    public virtual Callback OnHideAnimated() => Animatable.PlayForward();

    public virtual void OnShow() => Animatable.SetFirstFrame();

    public virtual void OnHide() => Animatable.SetLastFrame();

    public virtual void OnUpdate(int index, int amount) { }
}
