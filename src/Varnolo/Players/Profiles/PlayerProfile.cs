using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;

namespace Varnolo.Players.Profiles;

/// <summary>The local player: their identity, possessions, look, loadout, duels and progress.</summary>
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

    /// <summary>The save that the profile belongs to. Null until the profile has been loaded.</summary>
    internal ISaveGame? SaveGame { get; set; }

    public CurrencyAmount[] Currencies { get; set; } = [];
    public long Jewels => GetAmount("jewel");
    public long Coins => GetAmount("coin");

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
        // In a damaged save, the time can be out of range.
        var lastUpdate = new DateTime(Math.Clamp(LastUpdatedTime, 0, DateTime.MaxValue.Ticks));
        // Comparing only the day of the month is imprecise, but the count is just saved. Nothing reads it.
        var isSameDayOfMonth = lastUpdate.Day == now.Day;
        DaySessionCount = isSameDayOfMonth ? DaySessionCount + 1 : 0;
    }

    public void SetUsername(string username) => SavedUsername = username;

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

    public bool HasOpenedStarChest => GachaBoxLevel >= 1;

    /// <summary>Remembers that the player has opened a star chest.</summary>
    public void RememberOpenedStarChest() => GachaBoxLevel = 1;

    /// <summary>Counts a match that the player continued for free.</summary>
    public void IncreaseKeepPlayingCount() => NumberOfFreeKeepPlaying++;

    public IEnumerable<string> ClaimedPrizes => SavedClaimedPrizes;

    public void Claim(string uniquePrizeId) => SavedClaimedPrizes.Add(uniquePrizeId);

    public bool IsClaimed(string uniquePrizeId) => SavedClaimedPrizes.Contains(uniquePrizeId);

    public void Forget(IReadOnlySet<string> uniquePrizeIds) => SavedClaimedPrizes.RemoveAll(uniquePrizeIds.Contains);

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
