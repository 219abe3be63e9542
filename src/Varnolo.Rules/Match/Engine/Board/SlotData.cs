using System.Collections.Immutable;
using System.Runtime.InteropServices;
using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

internal static class SlotType
{
    public const string PlayableSlot = "PlayableSlot";
    public const string StoreSlot = "StoreSlot";
}

/// <summary>One slot and its contents, in order of arrival. It's immutable.</summary>
public sealed class SlotData
{
    [JsonConstructor]
    public SlotData(string boardSide, string slotType, ImmutableArray<SlotEntity> slotEntities)
    {
        BoardSide = boardSide;
        SlotType = slotType;
        SlotEntities = slotEntities.IsDefault ? [] : slotEntities;
        foreach (var entity in SlotEntities)
        {
            if (entity.IsStone) StoneCount++;
            if (entity.EntityType == SlotEntityType.Hazard) HasHazard = true;
        }
    }

    // For the methods below, which already know the number of stones.
    private SlotData(SlotData source, SlotEntity[] entities, int stones)
    {
        BoardSide = source.BoardSide;
        SlotType = source.SlotType;
        HasHazard = source.HasHazard;
        SlotEntities = ImmutableCollectionsMarshal.AsImmutableArray(entities);
        StoneCount = stones;
    }

    public string BoardSide { get; }
    public string SlotType { get; }
    public ImmutableArray<SlotEntity> SlotEntities { get; }

    [JsonIgnore] public int StoneCount { get; }
    [JsonIgnore] public bool HasHazard { get; }
    [JsonIgnore] public bool IsStore => SlotType == Engine.SlotType.StoreSlot;

    /// <summary>Returns the slot with these stones in place of its own. Other entities stay and come first.</summary>
    public SlotData WithStones(ReadOnlySpan<SlotEntity> stones)
    {
        var otherCount = SlotEntities.Length - StoneCount;
        var entities = new SlotEntity[otherCount + stones.Length];
        if (otherCount > 0)
        {
            var index = 0;
            foreach (var entity in SlotEntities)
                if (!entity.IsStone) entities[index++] = entity;
        }
        stones.CopyTo(entities.AsSpan(otherCount));
        return new(this, entities, stones.Length);
    }

    /// <summary>Returns a copy of the slot with the given stones appended.</summary>
    public SlotData Plus(ReadOnlySpan<SlotEntity> stones)
    {
        var entities = new SlotEntity[SlotEntities.Length + stones.Length];
        SlotEntities.CopyTo(entities);
        stones.CopyTo(entities.AsSpan(SlotEntities.Length));
        return new(this, entities, StoneCount + stones.Length);
    }

    public SlotData Plus(SlotEntity stone) => Plus(new ReadOnlySpan<SlotEntity>(in stone));
}
