using Newtonsoft.Json;
using Varnolo.Online;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Tracking;

namespace Varnolo.Players.Profiles;

// The saved fields, in the order in which they are written. Fields that the game no longer uses are preserved.
[JsonObject(MemberSerialization.OptIn)]
public sealed partial class PlayerProfile
{
    /// <summary>The JSON names of the fields that <see cref="Reset"/> leaves unchanged, in addition to those that are null for a new player.</summary>
    private static readonly string[] KeptByReset =
    [
        "playerId", "currencies", "piggyBankData", "liveOfferTriggerStatSet", "multiplayerIntroduced", "changedPlayerUsername", "lastSessionPlayerId",
        "migratedFromFirebase", "lastSessionPlayFabPlayerId", "iosDeviceNotificationToken", "PlayerReviewRequested", "gameReview", "eventsProfile",
    ];

    [JsonProperty("playerId")] private string SavedPlayerId { get; set; } = "";
    [JsonProperty("unlockedPowerUps")] private List<string> SavedUnlockedPowerUps { get; set; } = [];
    [JsonProperty("currencies")] private List<SerializedCurrency> SavedCurrencies { get; set; } = [];

    /// <summary>When the game was first opened, in ticks.</summary>
    [JsonProperty("firstOpenedTime")] internal long FirstOpenedTime { get; set; }

    /// <summary>When the profile was last updated, in ticks.</summary>
    [JsonProperty("lastUpdatedTime")] public long LastUpdatedTime { get; set; }
    [JsonProperty("totalSessionCount")] public int TotalSessionCount { get; set; }
    [JsonProperty("daySessionCount")] public int DaySessionCount { get; set; }
    [JsonProperty("challengeIndex")] internal int ChallengeIndex { get; set; }
    [JsonProperty("characterNodeProgressSets")] public List<CharacterNodeProgressSet> CharacterNodeProgressSets { get; private set; } = [];

    /// <summary>0 until the first star chest is opened, then 1. See <see cref="HasOpenedStarChest"/>.</summary>
    [JsonProperty("gachaBoxLevel")] public int GachaBoxLevel { get; private set; }

    /// <summary>The stars collected for the next star chest.</summary>
    [JsonProperty("gachaStars")] public int Stars { get; set; }
    [JsonProperty("piggyBankData")] public PiggyBankSave PiggyBankData { get; private set; } = new();
    [JsonProperty("equippedInventoryIds")] private List<string> SavedEquippedInventoryIds { get; set; } = [];
    [JsonProperty("inventoryIds")] private List<string> SavedInventoryIds { get; set; } = [];
    [JsonProperty("undiscoveredInventoryIds")] private List<string> SavedUndiscoveredInventoryIds { get; set; } = [];
    [JsonProperty("undiscoveredMultiWareInventoryIds")] private List<string> SavedUndiscoveredMultiWareInventoryIds { get; set; } = [];
    [JsonProperty("multiWareInventoryIds")] private List<MultiWareInventory.SerializedItem> SavedMultiWareInventoryIds { get; set; } = [];

    /// <summary>The stones, boosts and perk that the player brings to a match. Used boosts are taken from the player's inventory.</summary>
    [JsonProperty("loadout")]
    public Loadout Loadout
    {
        get;
        private set
        {
            field = value;
            field.Source = this;
        }
    }
    [JsonProperty("avatarControlId")] private string SavedAvatarControlId { get; set; } = "";
    [JsonProperty("backdropId")] private string SavedBackdropId { get; set; } = "";
    [JsonProperty("lookIndex")] public int LookIndex { get; set; }
    [JsonProperty("serializableLooks")] private List<SerializableLook> SavedSerializableLooks { get; set; } = [];

    /// <summary>The player's statistics for saga games.</summary>
    [JsonProperty("challengeStats")] public InGameStats ChallengeStats { get; private set; } = new();

    /// <summary>The player's statistics for online games.</summary>
    [JsonProperty("multiplayerStats")] public InGameStats MultiplayerStats { get; private set; } = new();
    [JsonProperty("gameStats")] public GameStats GameStats { get; private set; } = new();
    [JsonProperty("liveOfferTriggerStatSet")] public LiveOfferTriggerStatSet TriggerTracker { get; set; } = new();
    [JsonProperty("itemsBought")] internal int ItemsBought { get; set; }
    [JsonProperty("photoCounter")] internal int PhotoCounter { get; set; }
    [JsonProperty("photoNameCounter")] internal int PhotoNameCounter { get; set; }

    /// <summary>The number of the last lesson about the rules that the player has completed.</summary>
    [JsonProperty("learnedGameRules")] public int LearnedGameRules { get; set; }

    /// <summary>The number of the last lesson about the menus that the player has completed.</summary>
    [JsonProperty("completedOnboards")] public int CompletedOnboards { get; set; }
    [JsonProperty("onboardVersion")] public int OnboardVersion { get; set; }
    [JsonProperty("onboardRegisters")] public List<OnboardRegister> OnboardRegisters { get; private set; } = [];

    /// <summary>The powerups that the player has learnt to use. Adding a boost to this list unlocks it.</summary>
    [JsonProperty("tutoredPowerups")] private List<string> SavedTutoredPowerups { get; set; } = [];
    [JsonProperty("shardsUnlocked")] public bool ShardsUnlocked { get; private set; }
    [JsonProperty("perksUnlocked")] public bool PerksUnlocked { get; private set; }
    [JsonProperty("claimedPrizes")] private List<string> SavedClaimedPrizes { get; set; } = [];
    [JsonProperty("adWatchData")] public List<AdWatchData> AdWatchData { get; private set; } = [];
    [JsonProperty("username")] private string SavedUsername { get; set; } = "";
    [JsonProperty("trophies")] private int SavedTrophies { get; set; }
    [JsonProperty("mostTrophies")] private int SavedMostTrophies { get; set; }
    [JsonProperty("countryCode")] public string CountryCode { get; private set; } = "";
    [JsonProperty("countryName")] public string CountryName { get; private set; } = "";

    /// <summary>Whether the player has looked at online play since it was unlocked.</summary>
    [JsonProperty("multiplayerIntroduced")] public bool MultiplayerIntroduced { get; set; }
    [JsonProperty("changedPlayerUsername")] internal bool ChangedPlayerUsername { get; set; }
    [JsonProperty("lastSessionPlayerId")] internal string LastSessionPlayerId { get; set; } = "";
    [JsonProperty("migratedFromFirebase")] internal bool MigratedFromFirebase { get; set; }
    [JsonProperty("lastSessionPlayFabPlayerId")] public string LastSessionPlayFabPlayerId { get; set; } = "";
    [JsonProperty("multiplayerMatchesPlayed")] public long MultiplayerMatchesPlayed { get; private set; }

    /// <summary>The ID of the last online match that was settled, so that it isn't settled twice.</summary>
    [JsonProperty("lastDuelId")] public string LastDuelId { get; set; } = "";

    /// <summary>The three parts of <see cref="HeldDuel"/>. The ID is empty if there is none.</summary>
    [JsonProperty("heldDuelId")] private string SavedHeldDuelId { get; set; } = "";
    [JsonProperty("heldDuelMeetsPerson")] private bool SavedHeldDuelMeetsPerson { get; set; }
    [JsonProperty("heldDuelHasCostLife")] private bool SavedHeldDuelHasCostLife { get; set; }

    /// <summary>The duels against bots that haven't been reported to the cloud yet.</summary>
    [JsonProperty("unbookedDuels")] public List<UnbookedDuel> UnbookedDuels { get; private set; } = [];

    /// <summary>Adds the single unreported duel that earlier versions of the game saved to the list. Only called when loading.</summary>
    [JsonProperty("unbookedDuel")]
    private UnbookedDuel? OlderUnbookedDuel
    {
        set
        {
            if (value != null) UnbookedDuels.Add(value);
        }
    }
    [JsonProperty("spentBoosts")] public SpentBoosts? SpentBoosts { get; set; }
    [JsonProperty("unsentMoves")] public UnsentMoves? UnsentMoves { get; set; }

    /// <summary>
    /// The room in which the player is waiting, or null once a friend has joined. If it is still set at startup, the player is refunded.
    /// </summary>
    [JsonProperty("openRoom")] public OpenRoom? OpenRoom { get; set; }

    /// <summary>Whether the next room is free, because the player watched an advert for one that nobody joined.</summary>
    [JsonProperty("hasPaidRoom")] public bool HasUnusedPaidRoom { get; set; }
    [JsonProperty("iosDeviceNotificationToken")] internal string IosDeviceNotificationToken { get; set; } = "";
    [JsonProperty("PlayerReviewRequested")] internal int PlayerReviewRequested { get; set; }
    [JsonProperty("termsVersion")] internal int TermsVersion { get; set; }
    [JsonProperty("gameReview")] internal GameReview GameReview { get; set; } = new();
    [JsonProperty("eventsProfile")] public EventsProfile EventsProfile { get; private set; } = new();

    /// <summary>The migrations that have been applied to the save, and the one-time steps that the player has completed, such as choosing a face.</summary>
    [JsonProperty("migrationTags")] private List<string> SavedMigrationTags { get; set; } = [];
    [JsonProperty("purchaseProfile")] public PurchaseProfile PurchaseProfile { get; private set; } = new();
    [JsonProperty("trackingData")] public TrackingData TrackingData { get; private set; } = new();
    [JsonProperty("numberOfFreeKeepPlaying")] public int NumberOfFreeKeepPlaying { get; private set; }
}
