using System.Numerics;
using Stagix;
using static Varnolo.Ui.Toolkit.Lists.LayoutUtility;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>A long list of equal rows, each wrapped in a holder that knows its position.</summary>
internal abstract class RecyclerView<T> : LayoutRecycler<int>, RecyclerView<T>.IAdapter where T : RecyclerView<T>.ViewHolder
{
    public enum Orientation { VERTICAL = 0, HORIZONTAL = 1 }

    public interface IAdapter
    {
        Stagenode OnCreateViewHolder();
        void OnBindViewHolder(T holder, int i);
        int GetItemCount();
    }

    public interface IDataObservable { void NotifyDatasetChanged(); }

    /// <summary>A row. Each kind has a constructor that takes its node.</summary>
    public abstract class ViewHolder(Stagenode itemView)
    {
        public Stagenode ItemView => itemView;
        public int CurrentIndex { get; internal set; } = -1;

        /// <summary>The position that it showed before.</summary>
        public int LastIndex { get; internal set; } = -1;

        public int GetAdapterPosition() => CurrentIndex;

        public bool IsHidden() => !itemView.ActiveInTree;

        public void Destroy() => itemView.Destroy();
    }

    /// <summary>A list that is made by deriving from it and answering its three questions.</summary>
    public abstract class Adapter : RecyclerView<T>, IDataObservable
    {
        public void NotifyDatasetChanged() => OnDataChange(0);

        /// <param name="share">Of the way that there is to scroll.</param>
        public void ScrollBy(Vector2 share) => SmoothScrollToIndex((int)(GetAxis(Axis, share) * (GetItemCount() - 1)), 0);

        public void ScrollTo(int position) => OnDataChange(position);

        public void SmothScrollTo(int position) => SmoothScrollToIndex(position, 0);
    }

    private readonly Dictionary<Stagenode, T> _holders = [];

    public abstract Stagenode OnCreateViewHolder();

    public abstract void OnBindViewHolder(T holder, int i);

    public abstract int GetItemCount();

    public override string ToString()
    {
        return $"Attached: {{{List(isHidden: false)}}} Pool: {{{List(isHidden: true)}}}";

        string List(bool isHidden) => string.Concat(_holders.Values.Where(holder => holder.IsHidden() == isHidden)
            .OrderBy(static holder => holder.CurrentIndex)
            .Select(static holder => $"{holder.CurrentIndex},"));
    }

    /// <summary>Fills all rows anew and goes to a position. One that the list lacks changes nothing.</summary>
    protected void OnDataChange(int position)
    {
        var count = GetItemCount();
        if (position < 0 || position >= Math.Max(1, count)) return;
        Refresh();
        if (count > 0) ScrollToIndex(position, 0);
    }

    protected sealed override IReadOnlyList<int> OnGetElements() => [.. Enumerable.Range(0, GetItemCount())];

    protected sealed override Stagenode OnMakeElement()
    {
        var row = OnCreateViewHolder();
        _holders.Add(row, (T)Activator.CreateInstance(typeof(T), row)!);
        return row;
    }

    protected sealed override void OnBindElement(int index, int element, Stagenode instance)
    {
        var holder = _holders[instance];
        holder.LastIndex = holder.CurrentIndex;
        holder.CurrentIndex = index;
        OnBindViewHolder(holder, index);
    }
}
