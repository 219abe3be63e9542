using System.Buffers;
using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>A list as it is now, to walk through while it changes. It borrows its room, so it costs no memory.</summary>
internal readonly ref struct Snapshot<T>
{
    private readonly T[] _items;
    private readonly int _count;

    public Snapshot(List<T> list)
    {
        _items = ArrayPool<T>.Shared.Rent(list.Count);
        _count = list.Count;
        CollectionsMarshal.AsSpan(list).CopyTo(_items);
    }

    public ReadOnlySpan<T> Items => _items.AsSpan(0, _count);

    public void Dispose()
    {
        _items.AsSpan(0, _count).Clear();
        ArrayPool<T>.Shared.Return(_items);
    }
}
