using Newtonsoft.Json;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Wallets;

namespace Varnolo.Players.Profiles;

// Small records that are part of the player's profile.

internal sealed record SerializedCurrency([property: JsonProperty("id")] string Id, [property: JsonProperty("amount")] double Amount);

internal sealed class SerializableLook
{
    [JsonProperty("looksInventoryIds")] public List<string> LooksInventoryIds { get; set; } = [];
    [JsonProperty("traits")] public List<TraitValue> Traits { get; set; } = [];
}

/// <summary>The duel in progress, or the last one until its result is known.</summary>
/// <param name="MeetsPerson">Whether the opponent is a person. Only the cloud where the players met knows the result of such a duel.</param>
/// <param name="HasCostLife">
/// Whether the duel has already cost a life, because the player left it or because it counts as lost until its result is known. They get the life back if the
/// cloud reports a win.
/// </param>
public sealed record HeldDuel(string MatchId, bool MeetsPerson, bool HasCostLife = false);

/// <summary>A duel against a bot that has not been reported to the cloud yet.</summary>
/// <param name="Cloud">
/// The cloud to report the duel to. Other clouds don't need it, because they start with the player's current trophies.
/// </param>
/// <param name="Trophies">The player's trophies before the duel. The cloud still has this number.</param>
public sealed record UnbookedDuel(
    [property: JsonProperty("matchId")] string MatchId,
    [property: JsonProperty("isWon")] bool IsWon,
    [property: JsonProperty("opponentTrophies")] int OpponentTrophies,
    [property: JsonProperty("cloud")] string? Cloud = null,
    [property: JsonProperty("trophies")] int? Trophies = null);

/// <summary>The boosts used in the last duel against a person. The player gets them back if the duel doesn't count.</summary>
public sealed record SpentBoosts([property: JsonProperty("matchId")] string MatchId, [property: JsonProperty("boosts")] List<string> Boosts)
{
    /// <summary>Whether the duel is still in progress. Boosts used after its end aren't added to the list.</summary>
    [JsonIgnore] public bool IsDuelRunning { get; set; }
}

/// <summary>A room in which the player is waiting for a friend.</summary>
/// <param name="PaidWith">How the player paid. They get this back if nobody joins.</param>
public sealed record OpenRoom([property: JsonProperty("paidWith")] InGameSpendMethod PaidWith, [property: JsonProperty("gems")] int Gems = 0);

/// <summary>Statistics about the games of one kind.</summary>
public sealed class InGameStats
{
    [JsonProperty("playedGames")] public int PlayedGames { get; set; }
    [JsonProperty("powerupsUsed")] public int PowerupsUsed { get; set; }
    [JsonProperty("averageScore")] public float AverageScore { get; set; }
    [JsonProperty("forfeits")] public int Forfeits { get; set; }
    [JsonProperty("wins")] public int Wins { get; set; }
    [JsonProperty("losses")] public int Losses { get; set; }
}

public sealed class GameStats
{
    [JsonProperty("eGPStats")] public EGPStats EGPStats { get; set; } = new();
}

/// <summary>End-game purchases: how often the offer to continue after a loss was shown, and how often the player accepted it.</summary>
public sealed class EGPStats
{
    public int TimesShown { get; set; }
    public int TimesPurchased { get; set; }
}

/// <summary>How often each offer has been triggered.</summary>
public sealed class LiveOfferTriggerStatSet
{
    [JsonProperty("liveOfferTriggerStats")] public List<LiveOfferTriggerStat> LiveOfferTriggerStats { get; set; } = [];
}

public sealed class LiveOfferTriggerStat
{
    [JsonProperty("id")] public string Id { get; set; } = "";
    [JsonProperty("countPerDay")] public int CountPerDay { get; set; }
    [JsonProperty("countPerLifetime")] public int CountPerLifetime { get; set; }

    /// <summary>Preserved, but not used.</summary>
    [JsonProperty("expiry")] public long Expiry { get; set; }
}

internal sealed class GameReview
{
    public int PlayerReviewRequested { get; set; }
    public bool IsRated { get; set; }
}

/// <summary>The gems in the piggy bank.</summary>
public sealed class PiggyBankSave
{
    [JsonProperty("jewelAmount")] public int JewelAmount { get; private set; }
    [JsonProperty("unlocked")] public bool Unlocked { get; private set; }

    public void SetJewels(int amount) => JewelAmount = amount;

    public void Unlock() => Unlocked = true;
}

/// <summary>How many adverts the player has watched towards something that costs several.</summary>
public sealed class AdWatchData
{
    [JsonProperty("id")] public string Id { get; set; } = "";
    [JsonProperty("watchedAmount")] public int WatchedAmount { get; set; }
}

/// <summary>A lesson, by its position in a group. The profile stores the last completed lesson of each group.</summary>
public sealed record OnboardRegister([property: JsonProperty("group")] string Group, [property: JsonProperty("id")] int Id)
{
    /// <summary>Whether the player has completed this lesson or a later one of its group.</summary>
    public bool IsRegistered(List<OnboardRegister> registers) => registers.Exists(register => register.Group == Group && register.Id >= Id);

    /// <summary>Marks this lesson and all earlier ones of its group as completed.</summary>
    /// <param name="registers">The last completed lesson of each group, from the player's profile. This lesson replaces that of its own group.</param>
    public void SetRegistered(List<OnboardRegister> registers)
    {
        if (IsRegistered(registers)) return;
        var index = registers.FindIndex(register => register.Group == Group);
        if (index < 0) registers.Add(this);
        else registers[index] = this;
    }
}

/// <summary>Whether interstitial adverts are disabled, and since when. Times are UTC ticks, or 0 for never.</summary>
public sealed class AdsBlockerSaveData
{
    [JsonProperty("isAdBlockActive")] public bool IsAdBlockActive { get; set; }
    [JsonProperty("purchaseDate")] public long PurchaseDate { get; set; }
    [JsonProperty("finishedFtueDate")] public long FinishedFtueDate { get; set; }
    [JsonProperty("watchedFirstInterstitial")] public bool WatchedFirstInterstitial { get; set; }

    /// <summary>The number of days without adverts that the player has bought. If 0, the number in the offer's table applies.</summary>
    [JsonProperty("purchasedDays", DefaultValueHandling = DefaultValueHandling.Ignore)] public int PurchasedDays { get; set; }

    /// <summary>The same as <see cref="PurchaseDate"/>, but by network time. Earlier versions of the game didn't save it.</summary>
    [JsonProperty("purchaseNetworkDate", DefaultValueHandling = DefaultValueHandling.Ignore)] public long PurchaseNetworkDate { get; set; }

    /// <param name="start">When the days begin. Later than now if the player extends a period that hasn't ended yet.</param>
    /// <param name="days">How long to block adverts. If 0, the number in the offer's table applies.</param>
    /// <param name="clockError">How far the machine's clock is behind network time.</param>
    public void StartBlocking(DateTime start, int days, TimeSpan clockError = default)
    {
        IsAdBlockActive = true;
        PurchaseDate = start.Ticks;
        PurchaseNetworkDate = (start + clockError).Ticks;
        PurchasedDays = days;
    }

    /// <summary>Records when the player finished the introduction for new players, in UTC ticks. The caller saves the record.</summary>
    public void SaveFTUEFinishDate(long ticks) => FinishedFtueDate = ticks;

    /// <summary>Records that the player has watched their first interstitial. The caller saves the record.</summary>
    public void SavedFirstWatchedInterstitial() => WatchedFirstInterstitial = true;

    public string Serialize() => JsonConvert.SerializeObject(this);

    public void Deserialize(string text) => JsonConvert.PopulateObject(text, this);
}
