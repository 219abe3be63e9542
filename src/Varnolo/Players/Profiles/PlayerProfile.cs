using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Online.Referee;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;

namespace Varnolo.Players.Profiles;

/// <summary>The local player: their identity, possessions, look, loadout and progress.</summary>
public sealed partial class PlayerProfile : Profile, Wallet.Source, Prize.UniquePrizeClaimer, Loadout.LoadoutProvider, Loadout.PowerupSource
{
    /// <summary>The migration tag for players who have agreed to the terms and the privacy policy.</summary>
    public const string HasAgreedTag = "termsAgreement";

    private AssetRepository _assets = new();

    public PlayerProfile()
    {
        MultiWareInventory = new();
        Loadout = new();
    }

    public override string PlayerId => SavedPlayerId;
    public override string Username => SavedUsername;
    public override int Trophies => SavedTrophies;
    public override bool IsLocalPlayer => true;

    /// <summary>The most trophies that the player has ever had.</summary>
    public int MostTrophies => Math.Max(SavedMostTrophies, SavedTrophies);

    /// <summary>The duel in progress, or null. If there is one at startup, the game was closed during it, and it must be settled.</summary>
    public HeldDuel? HeldDuel
    {
        get => SavedHeldDuelId == "" ? null : new(SavedHeldDuelId, SavedHeldDuelMeetsPerson, SavedHeldDuelHasCostLife);
        set
        {
            SavedHeldDuelId = value?.MatchId ?? "";
            SavedHeldDuelMeetsPerson = value?.MeetsPerson ?? false;
            SavedHeldDuelHasCostLife = value?.HasCostLife ?? false;
        }
    }

    public bool IsHeldDuel(string matchId) => HeldDuel?.MatchId == matchId;

    /// <summary>Whether the duel's result has already been applied to the player's trophies, coins and lives.</summary>
    public bool IsSettledDuel(string matchId) => LastDuelId == matchId;

    /// <summary>The save that the profile belongs to. Null until the profile has been loaded.</summary>
    internal ISaveGame? SaveGame { get; set; }

    /// <summary>The items that all players have.</summary>
    public WareInventory DefaultInventory { get; internal set; } = new();

    public CurrencyAmount[] Currencies { get; set; } = [];
    public long Jewels => GetAmount("jewel");
    public long Coins => GetAmount("coin");

    /// <summary>The wares that players can own only once: cosmetics and stones.</summary>
    public WareInventory Inventory { get; set; } = new();

    /// <summary>The owned wares that the player uses, such as their stones. What the avatar wears is in <see cref="CurrentLook"/>.</summary>
    public WareInventory EquippedInventory { get; set; } = new();

    /// <summary>Wares with a count: boosts, perks and shards.</summary>
    public MultiWareInventory MultiWareInventory
    {
        get;
        set
        {
            if (field != null)
            {
                field.OnMultiwareItemAmountChanged -= RaisePowerupAmountChanged;
                field.MultiWareAppeared -= EquipNewPowerup;
            }
            field = value;
            field.OnMultiwareItemAmountChanged += RaisePowerupAmountChanged;
            field.MultiWareAppeared += EquipNewPowerup;
        }
    }

    /// <summary>The wares that the player hasn't looked at yet: first those without a count, then those with one.</summary>
    public WareInventory UndiscoveredInventory { get; set; } = new();
    public WareInventory UndiscoveredMultiWareInventory { get; set; } = new();

    /// <summary>The next level of the main saga.</summary>
    public int ChallengeLevel => SaveGame?.NextLevel ?? 1;

    /// <summary>Sets the player's ID. An existing ID is only replaced if the player has given it up.</summary>
    public void AdoptPlayerId(string id, bool hasGivenUpCurrentId = false)
    {
        var keepsCurrentId = PlayerId.Length > 0 && !hasGivenUpCurrentId;
        if (keepsCurrentId || string.IsNullOrWhiteSpace(id)) return;
        SavedPlayerId = id;
        SaveGame?.ScheduleSave();
    }

    /// <summary>Counts a start of the game.</summary>
    public void CountSession(DateTime now)
    {
        TotalSessionCount++;
        // Comparing only the day of the month is imprecise, but the count is just saved. Nothing reads it.
        var isSameDayOfMonth = new DateTime(LastUpdatedTime).Day == now.Day;
        DaySessionCount = isSameDayOfMonth ? DaySessionCount + 1 : 0;
    }

    public void SetUsername(string username) => SavedUsername = username;

    /// <remarks>Clamps the number, because a friend's server may send any value.</remarks>
    public void SetTrophies(int trophies)
    {
        // Remember the old number if it was the highest.
        SavedMostTrophies = Math.Max(SavedMostTrophies, SavedTrophies);
        SavedTrophies = Math.Clamp(trophies, 0, DuelDocument.MaxTrophies);
    }

    public void SetCountry(string code, string name)
    {
        CountryCode = code;
        CountryName = name;
    }

    public CurrencyAmount[] GetCurrencies() => Currencies;

    /// <summary>Stores the new amount of a currency.</summary>
    public void OnCurrencyChanged(CurrencyAmount amount)
    {
        var index = Array.FindIndex(Currencies, known => known.Currency == amount.Currency);
        if (index < 0) Currencies = [.. Currencies, amount];
        else Currencies[index] = amount;
    }

    /// <summary>Gives the player a ware. If they didn't own it yet, the menus mark it as new.</summary>
    public void AddWare(Ware ware)
    {
        if (!Inventory.HasWare(ware)) UndiscoveredInventory.AddWare(ware);
        Inventory.AddWare(ware);
    }

    /// <summary>Gives the player some of a ware. If they never had any, the menus mark it as new.</summary>
    public void AddMultiWare(MultiWare multiWare)
    {
        if (!MultiWareInventory.HasMultiWare(multiWare)) UndiscoveredMultiWareInventory.AddWare(multiWare.Ware!);
        MultiWareInventory.AddMultiWare(multiWare);
    }

    public bool IsWareEquipped(Ware ware) => Look.HasLookContent(ware) ? CurrentLook?.IsEquipped(ware) == true : EquippedInventory.HasWare(ware);

    /// <summary>Equips a ware. Does nothing if the player doesn't own it.</summary>
    public void EquipWare(Ware ware)
    {
        if (!Inventory.HasWare(ware)) return;
        if (Look.HasLookContent(ware)) CurrentLook?.Equip(ware);
        else EquippedInventory.AddWare(ware);
    }

    /// <summary>Unequips a ware. Throws if the player doesn't own it.</summary>
    public void UnequipWare(Ware ware)
    {
        if (!Inventory.HasWare(ware)) throw new InvalidOperationException("Player does not have ware");
        if (Look.HasLookContent(ware)) CurrentLook?.Unequip(ware);
        else EquippedInventory.RemoveWare(ware);
    }

    public override Ball[] GetBalls()
    {
        // Players who haven't chosen a stone use the default one.
        var equippedBalls = EquippedInventory.GetItemsFromWares<Ball>();
        return [.. equippedBalls.Count > 0 ? equippedBalls : DefaultInventory.GetItemsFromWares<Ball>()];
    }

    public bool HasOpenedStarChest => GachaBoxLevel >= 1;

    /// <summary>Remembers that the player has opened a star chest.</summary>
    public void StarBoxOpened() => GachaBoxLevel = 1;

    /// <summary>Counts a match that the player continued for free.</summary>
    public void IncreaseKeepPlayingCount() => NumberOfFreeKeepPlaying++;

    /// <summary>Counts an online match.</summary>
    public void PlayedMultiplayerMatch() => MultiplayerMatchesPlayed++;

    public void Claim(string uniquePrizeId) => SavedClaimedPrizes.Add(uniquePrizeId);

    public bool IsClaimed(string uniquePrizeId) => SavedClaimedPrizes.Contains(uniquePrizeId);

    public CharacterNodeProgressSet? GetCharacterNodeProgressSet(string id) => CharacterNodeProgressSets.Find(progress => progress.Id == id);

    /// <summary>Returns the progress on a map. Creates it if necessary.</summary>
    public CharacterNodeProgressSet MakeCharacterNodeProgressSet(string id)
    {
        if (GetCharacterNodeProgressSet(id) is { } existing) return existing;
        var progress = new CharacterNodeProgressSet { Id = id };
        CharacterNodeProgressSets.Add(progress);
        return progress;
    }

    public bool HasMigrationTag(string tag) => SavedMigrationTags.Contains(tag);

    public void AddMigrationTag(string tag) => SavedMigrationTags.AddUnique(tag);

    private long GetAmount(string currencyId) => Array.Find(Currencies, amount => amount.Currency!.ID == currencyId).LongValue;
}
