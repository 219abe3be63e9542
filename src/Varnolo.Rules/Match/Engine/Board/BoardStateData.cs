using System.Collections.Immutable;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;
using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

/// <summary>
/// A snapshot of the board: 14 slots, sown in ascending order and wrapping around at the end. Immutable: a move creates a new board that shares all
/// unchanged slots.
/// </summary>
public sealed class BoardStateData
{
    public const int PitsPerSide = 6;

    /// <summary>The pits and the store.</summary>
    public const int SlotsPerSide = PitsPerSide + 1;

    public const int SlotCount = 2 * SlotsPerSide;
    public const int PlayerStore = 6;
    public const int OpponentStore = 13;

    [JsonConstructor]
    [DynamicDependency(DynamicallyAccessedMemberTypes.PublicMethods, typeof(ImmutableArray))] // Used by the JSON reader to create the array.
    public BoardStateData(ImmutableArray<SlotData> slots) => Slots = slots;

    /// <summary>Takes ownership of the array, which must not be changed afterwards.</summary>
    internal BoardStateData(SlotData[] slots) : this(ImmutableCollectionsMarshal.AsImmutableArray(slots)) { }

    public ImmutableArray<SlotData> Slots { get; }

    public BoardStateData With(int index, SlotData slot)
    {
        var slots = CopySlots();
        slots[index] = slot;
        return new(slots);
    }

    public BoardStateData With(int index, SlotData slot, int otherIndex, SlotData otherSlot)
    {
        var slots = CopySlots();
        slots[index] = slot;
        slots[otherIndex] = otherSlot;
        return new(slots);
    }

    /// <summary>Returns this board with the stones of another one added to each slot.</summary>
    public BoardStateData PlusStones(BoardStateData added)
    {
        var slots = CopySlots();
        for (var i = 0; i < slots.Length; i++) slots[i] = slots[i].Plus(added.Slots[i].SlotEntities.AsSpan());
        return new(slots);
    }

    public override string ToString() => BoardStateOperations.ToString(this);

    internal SlotData[] CopySlots()
    {
        var slots = new SlotData[Slots.Length];
        Slots.CopyTo(slots);
        return slots;
    }
}
