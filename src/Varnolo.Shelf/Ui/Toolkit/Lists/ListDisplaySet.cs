using Stagix;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>
/// Shows a list with the displays below a node, one per item, and creates more displays if there are too few. Displays are reused, so the action that fills one
/// must set everything that it shows.
/// </summary>
internal sealed class ListDisplaySet<TItem, TDisplay> where TDisplay : Stagelet
{
    private Stagenode? _parent;

    /// <summary>The displays that are filled, in the order of the list. Further displays on the node aren't used.</summary>
    private List<TDisplay> _reusedDisplays = [];

    /// <summary>Raised after every <see cref="Show(IReadOnlyList{TItem}, Action{TItem, TDisplay})"/>.</summary>
    public event Action? OnListDisplay;

    /// <summary>The mold for additional displays, unless the caller provides another one.</summary>
    public Stagemold? Mold { get; init; }

    /// <summary>The index of the item whose display is being filled, otherwise −1.</summary>
    public int CurrentIndex { get; private set; } = -1;

    public bool IsInitialized => _parent.IfAlive() != null;

    /// <summary>Searches the node for all displays that are currently on it or below it.</summary>
    public List<TDisplay> Displays => _parent.IfAlive() is { } parent ? [.. parent.AllBelow<TDisplay>(onlyActive: false)] : [];

    /// <summary>Uses the displays below a node. Has no effect if a node has already been set.</summary>
    public void Initialize(Stagenode? parent)
    {
        if (IsInitialized || parent.IfAlive() == null) return;
        _parent = parent;
        _reusedDisplays = Displays;
        Clear();
    }

    /// <summary>Changes the node to which new displays are added.</summary>
    public void SetParent(Stagenode parent) => _parent = parent;

    public void Clear()
    {
        _reusedDisplays.RemoveAll(static display => display.IsDestroyed);
        foreach (var display in _reusedDisplays) display.Node.Active = false;
    }

    public void Show(IReadOnlyList<TItem> list, Action<TItem, TDisplay> showAction) => Show(list, showAction, null);

    /// <param name="duplicator">Returns the mold for an additional display. Its argument is the last existing display, or null.</param>
    public void Show(IReadOnlyList<TItem> list, Action<TItem, TDisplay> showAction, Func<TDisplay?, Stagemold>? duplicator)
    {
        Clear();
        for (var index = 0; index < list.Count; index++)
        {
            if (index == _reusedDisplays.Count)
            {
                var mold = duplicator?.Invoke(_reusedDisplays.LastOrDefault()) ?? Mold;
                _reusedDisplays.Add(MakeDisplay(mold));
            }
            var display = _reusedDisplays[index];
            display.Node.Active = true;
            CurrentIndex = index;
            showAction(list[index], display);
        }
        CurrentIndex = -1;
        OnListDisplay?.Invoke();
    }

    private TDisplay MakeDisplay(Stagemold? mold)
    {
        var typeName = typeof(TDisplay).Name;
        if (mold == null) throw new InvalidOperationException($"[ListDisplaySet] Can't create another {typeName}, because there is no mold");
        var parent = _parent.IfAlive()
            ?? throw new InvalidOperationException($"[ListDisplaySet] Can't create another {typeName}, because there is no parent node");
        return mold.Instantiate(parent).GetBelow<TDisplay>(onlyActive: false)
            ?? throw new InvalidOperationException($"[ListDisplaySet] The mold does not create a {typeName}");
    }
}
