using System.Buffers;
using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>A copy of a list, to iterate over while the list changes. It uses a pooled array, so it allocates nothing.</summary>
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
