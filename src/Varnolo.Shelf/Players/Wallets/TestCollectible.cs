namespace Varnolo.Players.Wallets;

/// <summary>A test double for a collectible that only has a state. All its operations throw.</summary>
internal sealed class TestCollectible(string id, string displayName, bool isUnlocked, bool isEquipped) : ICollectible
{
    public string Id => id;
    public string DisplayName => displayName;
    public bool IsEquipped { get; set; } = isEquipped;
    public bool IsUnlocked { get; set; } = isUnlocked;
    public bool IsViewed { get; set; }

    public bool TryEquip() => throw new NotImplementedException();
    public bool TryUnequip() => throw new NotImplementedException();
    public bool TryUnlock() => throw new NotImplementedException();
}
