/*
 * Models what lies in a slot as immutable entities, each with an id, a type string and optional
 * data. New stones come from the nested factory, which gives each its own GUID but lets them share
 * one data instance.
 */
using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

internal static class SlotEntityType
{
    public const string None = "None";
    public const string Stone = "Stone";
    public const string Hazard = "Hazard";
}

internal static class StoneType
{
    public const string DefaultStone = "DefaultStone";
    public const string SnowBall = "SnowBall";
}

public abstract record SlotEntityData;

internal sealed record StoneData(string StoneType) : SlotEntityData
{
    internal static readonly StoneData Default = new(Engine.StoneType.DefaultStone);
}

/// <summary>An object in a slot. It keeps its id wherever it moves, and is immutable, so that boards can share it.</summary>
[JsonConverter(typeof(SlotEntityConverter))]
public sealed record SlotEntity(string Id, string EntityType, SlotEntityData? EntityData = null)
{
    /// <summary>
    /// Depends on the type string alone, so EntityData may be null or of another kind.
    /// </summary>
    [JsonIgnore] public bool IsStone => EntityType == SlotEntityType.Stone;

    public static class Stone
    {
        public static SlotEntity Create() => new(Guid.NewGuid().ToString(), SlotEntityType.Stone, StoneData.Default);

        public static SlotEntity[] Create(int count)
        {
            // A negative count, which a custom layout can contain, gives an empty array instead of
            // an exception.
            var stones = new SlotEntity[Math.Max(0, count)];
            for (var i = 0; i < stones.Length; i++) stones[i] = Create();
            return stones;
        }
    }
}
