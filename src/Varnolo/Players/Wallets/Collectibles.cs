using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Varnolo.Players.Wallets;

/// <summary>A cosmetic that a player can own and equip.</summary>
public interface ICollectible
{
    string Id { get; }
    bool IsEquipped { get; set; }
    bool IsUnlocked { get; set; }
    bool IsViewed { get; set; }

    /// <summary>Equips the cosmetic. Returns false if it is locked or already equipped.</summary>
    bool TryEquip();

    bool TryUnequip();
}

[JsonConverter(typeof(CollectibleConverter))]
public class BaseCollectible(string id, bool isUnlocked, bool isEquipped) : ICollectible
{
    public string Id { get; } = id;
    public bool IsEquipped { get; set; } = isEquipped;
    public bool IsUnlocked { get; set; } = isUnlocked;

    /// <summary>Whether the player has looked at the item.</summary>
    public bool IsViewed { get; set; }

    public bool TryEquip()
    {
        if (!IsUnlocked || IsEquipped) return false;
        IsEquipped = true;
        OnEquipped();
        return true;
    }

    public bool TryUnequip()
    {
        if (!IsEquipped) return false;
        IsEquipped = false;
        OnUnequipped();
        return true;
    }

    public bool TryUnlock()
    {
        if (IsUnlocked) return false;
        IsUnlocked = true;
        OnUnlocked();
        return true;
    }

    protected virtual void OnEquipped() { }
    protected virtual void OnUnequipped() { }
    protected virtual void OnUnlocked() { }
}

/// <summary>A cosmetic that logs its changes. In the log, all collectibles are boosts.</summary>
public class CosmeticCollectible : BaseCollectible
{
    public CosmeticCollectible(string id, bool isUnlocked, bool isEquipped, bool isViewed) : base(id, isUnlocked, isEquipped) => IsViewed = isViewed;

    protected override void OnEquipped() => Log.Info($"Boost {Id} equipped");
    protected override void OnUnequipped() => Log.Info($"Boost {Id} unequipped");
    protected override void OnUnlocked() => Log.Info($"Boost {Id} unlocked");
}

/// <summary>
/// Converts collectibles to and from JSON, which only contains their IDs and whether they are equipped. Equipped ones are unlocked when reading, because the
/// player must own them.
/// </summary>
internal sealed class CollectibleConverter : JsonConverter
{
    public override bool CanConvert(Type objectType) => objectType.IsAssignableTo(typeof(ICollectible));

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        var collectible = (ICollectible)value!;
        new JObject { ["Id"] = collectible.Id, ["IsEquipped"] = collectible.IsEquipped }.WriteTo(writer);
    }

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        var stored = JObject.Load(reader);
        var isEquipped = (bool?)stored["IsEquipped"] ?? false;
        return new CosmeticCollectible((string?)stored["Id"] ?? "", isUnlocked: isEquipped, isEquipped, isViewed: false);
    }
}
