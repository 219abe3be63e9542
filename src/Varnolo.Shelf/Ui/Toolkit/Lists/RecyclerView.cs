using System.Numerics;
using Stagix;
using static Varnolo.Ui.Toolkit.Lists.LayoutUtility;

namespace Varnolo.Ui.Toolkit.Lists;

// A list of players consists of two classes:
//   class PlayerRow(Stagenode node) : RecyclerView<PlayerRow>.ViewHolder(node)   has references to the labels of a row.
//   class PlayerList : RecyclerView<PlayerRow>.Adapter                           creates rows, and fills them with players.

/// <summary>A long list of rows of the same size. Rows that scroll out of view are reused for other items.</summary>
/// <typeparam name="T">The type of the rows.</typeparam>
internal abstract class RecyclerView<T> : LayoutRecycler<int>, RecyclerView<T>.IAdapter where T : RecyclerView<T>.ViewHolder
{
    /// <summary>The direction of a list in stored settings. The list itself has an <see cref="Axis"/>.</summary>
    public enum Orientation { VERTICAL = 0, HORIZONTAL = 1 }

    /// <summary>The methods that each list implements.</summary>
    public interface IAdapter
    {
        /// <summary>Creates the node of a row.</summary>
        Stagenode OnCreateViewHolder();

        /// <summary>Fills a row with the item at a position of the list.</summary>
        void OnBindViewHolder(T holder, int i);

        int GetItemCount();
    }

    /// <summary>For code that changes the data of a list without knowing the type of its rows.</summary>
    public interface IDataObservable { void NotifyDatasetChanged(); }

    /// <summary>A row. Derived classes need a constructor that takes its node.</summary>
    public abstract class ViewHolder(Stagenode itemView)
    {
        public Stagenode ItemView => itemView;

        /// <summary>The position of the item that the row shows, or −1.</summary>
        public int CurrentIndex { get; internal set; } = -1;

        /// <summary>The position of the item that the row showed before, or −1.</summary>
        public int LastIndex { get; internal set; } = -1;

        /// <inheritdoc cref="CurrentIndex"/>
        public int GetAdapterPosition() => CurrentIndex;

        public bool IsHidden() => !itemView.ActiveInTree;

        public void Destroy() => itemView.Destroy();
    }

    /// <summary>The class from which lists are derived, as in the example above.</summary>
    public abstract class Adapter : RecyclerView<T>, IDataObservable
    {
        /// <summary>Call this when the data has changed. Refreshes the list, and jumps to its beginning.</summary>
        public void NotifyDatasetChanged() => RefreshAndJumpTo(0);

        /// <summary>Refreshes the list, and jumps to this position.</summary>
        public void ScrollTo(int position) => RefreshAndJumpTo(position);

        /// <summary>Scrolls to this position with an animation, without refreshing the list.</summary>
        public void SmothScrollTo(int position) => SmoothScrollToIndex(position, viewportRatio: 0);

        /// <summary>Scrolls smoothly to a place in the list, not by a distance: 0 is the first row, .5 the middle and 1 the last row.</summary>
        public void ScrollBy(Vector2 share)
        {
            var lastIndex = GetItemCount() - 1;
            var index = (int)(GetAxis(Axis, share) * lastIndex);
            SmoothScrollToIndex(index, viewportRatio: 0);
        }
    }

    private readonly Dictionary<Stagenode, T> _rows = [];

    public abstract Stagenode OnCreateViewHolder();

    public abstract void OnBindViewHolder(T holder, int i);

    public abstract int GetItemCount();

    public override string ToString()
    {
        return $"Attached: {{{List(isHidden: false)}}} Pool: {{{List(isHidden: true)}}}";

        string List(bool isHidden) => string.Concat(_rows.Values.Where(row => row.IsHidden() == isHidden)
            .OrderBy(static row => row.CurrentIndex)
            .Select(static row => $"{row.CurrentIndex},"));
    }

    /// <summary>For lists whose data has changed. Refreshes the list, and jumps to a position.</summary>
    protected void OnDataChange(int position) => RefreshAndJumpTo(position);

    /// <summary>Does nothing if the position is invalid.</summary>
    private void RefreshAndJumpTo(int position)
    {
        var count = GetItemCount();
        if (position < 0 || position >= Math.Max(1, count)) return;
        Refresh();
        if (count > 0) ScrollToIndex(position, viewportRatio: 0);
    }

    protected sealed override IReadOnlyList<int> OnGetElements() => [.. Enumerable.Range(0, GetItemCount())];

    protected sealed override Stagenode OnMakeElement()
    {
        var node = OnCreateViewHolder();
        // Calls the constructor of T that takes the row's node.
        var row = (T)Activator.CreateInstance(typeof(T), node)!;
        _rows.Add(node, row);
        return node;
    }

    protected sealed override void OnBindElement(int index, int element, Stagenode instance)
    {
        var row = _rows[instance];
        row.LastIndex = row.CurrentIndex;
        row.CurrentIndex = index;
        OnBindViewHolder(row, index);
    }
}
