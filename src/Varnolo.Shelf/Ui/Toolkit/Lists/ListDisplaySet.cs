using Stagix;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>
/// Shows a list with the displays below a node, one for each item, and makes more when the list outgrows them. They are
/// used again for every list, so the action that fills one must set all that it shows.
/// </summary>
internal sealed class ListDisplaySet<TItem, TDisplay> where TDisplay : Stagelet
{
    private Stagenode? _parent;
    private List<TDisplay> _displays = [];

    /// <summary>Raised after every <see cref="Show(IReadOnlyList{TItem}, Action{TItem, TDisplay})"/>.</summary>
    public event Action? OnListDisplay;

    /// <summary>Builds one more display, when no other mold is told.</summary>
    public Stagemold? Mold { get; init; }

    /// <summary>The item that is being shown right now, else −1.</summary>
    public int CurrentIndex { get; private set; } = -1;

    public bool IsInitialized => _parent.Live() != null;

    /// <summary>All displays on the node and below it, as they are now.</summary>
    public List<TDisplay> Displays => _parent.Live() is { } parent ? [.. parent.AllBelow<TDisplay>(onlyActive: false)] : [];

    /// <summary>Takes the displays of a node, as long as it has none.</summary>
    public void Initialize(Stagenode? parent)
    {
        if (IsInitialized || parent.Live() == null) return;
        _parent = parent;
        _displays = Displays;
        Clear();
    }

    /// <summary>Lets new displays come somewhere else.</summary>
    public void SetParent(Stagenode parent) => _parent = parent;

    public void Clear()
    {
        _displays.RemoveAll(static display => display.IsDestroyed);
        foreach (var display in _displays) display.Node.Active = false;
    }

    public void Show(IReadOnlyList<TItem> list, Action<TItem, TDisplay> showAction) => Show(list, showAction, null);

    /// <param name="duplicator">Chooses the mold of one more display, told the last one that there is.</param>
    public void Show(IReadOnlyList<TItem> list, Action<TItem, TDisplay> showAction, Func<TDisplay?, Stagemold>? duplicator)
    {
        Clear();
        for (var index = 0; index < list.Count; index++)
        {
            if (index == _displays.Count) _displays.Add(MakeDisplay(duplicator?.Invoke(_displays.LastOrDefault()) ?? Mold));
            _displays[index].Node.Active = true;
            CurrentIndex = index;
            showAction(list[index], _displays[index]);
        }
        CurrentIndex = -1;
        OnListDisplay?.Invoke();
    }

    private TDisplay MakeDisplay(Stagemold? mold)
    {
        if (mold == null || _parent.Live() is not { } parent)
            throw new InvalidOperationException($"[ListDisplaySet] There is no {(mold == null ? "mold" : "node")} for one more {typeof(TDisplay).Name}");
        return mold.Instantiate(parent).GetBelow<TDisplay>(onlyActive: false)
            ?? throw new InvalidOperationException($"[ListDisplaySet] The mold makes no {typeof(TDisplay).Name}");
    }
}
