using Stagix;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>Shows a number as a row of bars. The bars' nodes have the same parent, and their <see cref="Bar"/> components show and hide them.</summary>
/// <param name="mold">Builds the node of another bar when the parent has too few.</param>
public sealed class BarMeter(Stagemold? mold = null)
{
    /// <summary>A component on a bar's node, or below it, that shows and hides the bar.</summary>
    public interface Bar
    {
        Callback OnShowAnimated();
        Callback OnHideAnimated();
        void OnShow();
        void OnHide();

        /// <summary>Called for every bar when the meter's number may have changed.</summary>
        /// <param name="index">The index of this bar.</param>
        /// <param name="lastShownIndex">The index of the last bar that is shown, or −1 if none is.</param>
        void OnUpdate(int index, int lastShownIndex);

        /// <summary>Tells a bar without a meter its index. Meters pass it to <see cref="OnUpdate"/> instead.</summary>
        void OnInitialize(int index) { }
    }

    private readonly List<Stagenode> _nodes = [];
    private Stagenode? _parent;

    /// <summary>The nodes of the bars that are shown.</summary>
    internal HashSet<Stagenode> ShowingBars { get; } = [];

    /// <summary>Sets the node that contains the bars. Must be called before all other methods.</summary>
    public void SetParent(Stagenode parent) => _parent = parent;

    /// <summary>Sets how many bars there are, and how many of them are shown.</summary>
    public void SetBars(int numberOfBars, int initialBarAmount)
    {
        Initialize(numberOfBars);
        ShowBars(initialBarAmount, animated: false);
    }

    /// <summary>Sets how many bars there are, and hides them all.</summary>
    public void Initialize(int amount)
    {
        var parent = _parent ?? throw new InvalidOperationException("[BarMeter] No node for the bars");
        foreach (var child in parent.Children) child.Active = false;
        ShowingBars.Clear();
        foreach (var node in _nodes) Hide(node, animated: false);
        _nodes.Clear();
        // The nodes of hidden bars are active, too, because their components decide what a hidden bar looks like.
        for (var index = 0; index < amount; index++)
        {
            var node = index < parent.Children.Count ? parent.Children[index] : CreateNode(parent);
            node.Active = true;
            _nodes.Add(node);
        }
    }

    /// <summary>Shows the first bars and hides the others.</summary>
    public void ShowBars(int numberOfBars, bool animated)
    {
        var lastShownIndex = Math.Min(numberOfBars, _nodes.Count) - 1;
        for (var index = 0; index < _nodes.Count; index++)
        {
            var isShowing = ShowingBars.Contains(_nodes[index]);
            var shouldShow = index <= lastShownIndex;
            if (shouldShow && !isShowing) ShowBar(index, animated);
            if (!shouldShow && isShowing) HideBar(index, animated);
            UpdateBar(index, lastShownIndex);
        }
    }

    public void ShowBar(int index, bool animated)
    {
        var node = _nodes[index];
        ShowingBars.Add(node);
        foreach (var bar in BarsOn(node))
        {
            if (animated && node.ActiveInTree) bar.OnShowAnimated();
            else bar.OnShow();
        }
    }

    public void HideBar(int index, bool animated)
    {
        ShowingBars.Remove(_nodes[index]);
        Hide(_nodes[index], animated);
    }

    public void UpdateBar(int index, int lastShownIndex)
    {
        foreach (var bar in BarsOn(_nodes[index])) bar.OnUpdate(index, lastShownIndex);
    }

    private static Bar[] BarsOn(Stagenode node) => node.IsDestroyed ? [] : [.. node.AllBelow<Bar>(onlyActive: false)];

    internal static void Hide(Stagenode node, bool animated)
    {
        foreach (var bar in BarsOn(node))
        {
            if (animated && node.ActiveInTree) bar.OnHideAnimated();
            else bar.OnHide();
        }
    }

    private Stagenode CreateNode(Stagenode parent) => mold?.Instantiate(parent) ?? throw new InvalidOperationException("[BarMeter] No mold for the bars");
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

    public virtual void OnUpdate(int index, int lastShownIndex) { }
}
