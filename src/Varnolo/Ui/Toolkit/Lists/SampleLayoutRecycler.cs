using Stagix;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>A list of numbers for trying out how lists scroll.</summary>
public sealed class SampleLayoutRecycler : LayoutRecycler<int>
{
    public int ElementToFind { get; set; }

    /// <summary>The result of <see cref="LayoutRecycler{T}.GetIndexViewportDirection"/> for <see cref="ElementToFind"/> after the last scroll.</summary>
    public int Direction { get; private set; }

    public void Scroll(int index) => ScrollToIndex(index, .5f);

    public void SmoothScroll(int index) => SmoothScrollToIndex(index, .5f);

    protected override void OnScroll() => Direction = ElementToFind < Elements.Count ? GetIndexViewportDirection(ElementToFind) : 0;

    protected override void OnBindElement(int index, int element, Stagenode instance) =>
        (instance.Get<Label>() ?? instance.GetBelow<Label>())?.SetNumber(index);
}
