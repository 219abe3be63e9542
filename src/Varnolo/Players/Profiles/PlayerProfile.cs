using Varnolo.Art.Avatars;
using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Online.Referee;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;

namespace Varnolo.Players.Profiles;

/// <summary>The local player: their identity, possessions, look, loadout and progress.</summary>
public sealed partial class PlayerProfile : Profile, Wallet.Source, Prize.UniquePrizeClaimer, Loadout.LoadoutProvider, Loadout.PowerupSource
{
    private readonly Dictionary<Look, EditableLook> _editableLooks = [];
    private AssetRepository _assets = new();
    private AvatarView _avatarView;

    public PlayerProfile() => MultiWareInventory = new();

    /// <summary>Raised when the amount of a powerup changes, with the powerup and its new amount.</summary>
    public event Action<Powerup, int>? OnPowerupAmountChanged;

    public override string PlayerId => SavedPlayerId;
    public override string Username => SavedUsername;
    public override int Trophies => SavedTrophies;
    public override bool IsLocalPlayer => true;

    /// <summary>The most trophies that the player has ever had.</summary>
    public int MostTrophies => Math.Max(SavedMostTrophies, SavedTrophies);

    /// <summary>The save that the profile belongs to. Null until the profile has been loaded.</summary>
    internal ISaveGame? SaveGame { get; set; }

    /// <summary>The items that all players have.</summary>
    public WareInventory DefaultInventory { get; internal set; } = new();

    public CurrencyAmount[] Currencies { get; set; } = [];
    public long Jewels => GetAmount("jewel");
    public long Coins => GetAmount("coin");

    public WareInventory Inventory { get; set; } = new();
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

    public List<Look> Looks { get; set; } = [];
    public Look DefaultLook { get; private set; } = new();

    /// <summary>The migration tag for players who have chosen a face.</summary>
    public const string HasFaceTag = "avatarSetup";

    /// <summary>Whether the player has chosen a face. Also true if they have changed their look without ever being asked for a face.</summary>
    public bool HasFace => HasMigrationTag(HasFaceTag) || !Outfit.Equals(Cast.You.Outfit);

    /// <summary>The migration tag for players who have agreed to the terms and the privacy policy.</summary>
    public const string HasAgreedTag = "termsAgreement";

    /// <summary>Replaces the current look completely.</summary>
    public void WearNew(Look look)
    {
        look.Inventory.Tag = "equipped";
        if (Looks.CanHaveIndex(LookIndex)) Looks[LookIndex] = look;
        else Looks.Add(look);
        LookId = Guid.NewGuid().ToString();
    }

    /// <summary>The look that the player is wearing. Changes to this object change the look.</summary>
    public override Look? CurrentLook => Looks.CanHaveIndex(LookIndex) ? GetEditableLook(Looks[LookIndex]) : null;

    public override Outfit Outfit => CurrentLook?.ToOutfit() is { Pieces.Count: > 0 } outfit ? outfit : Cast.You.Outfit;

    /// <summary>The next level of the main saga.</summary>
    public int ChallengeLevel => SaveGame?.NextLevel ?? 1;

    /// <summary>The powerups that the player has learnt to use.</summary>
    public List<Powerup?> TutoredPowerUps => SavedTutoredPowerups.ConvertAll(_assets.GetComponent<Powerup>);

    /// <summary>Sets the player's ID. An existing ID is only replaced if the player has given it up.</summary>
    public void AdoptPlayerId(string id, bool hasGivenUpCurrentId = false)
    {
        var keepsCurrentId = PlayerId.Length > 0 && !hasGivenUpCurrentId;
        if (keepsCurrentId || string.IsNullOrWhiteSpace(id)) return;
        SavedPlayerId = id;
        SaveGame?.ScheduleSave();
    }

    /// <summary>Counts a start of the game, both in total and for today. Days are only compared by their day of the month.</summary>
    public void CountSession(DateTime now)
    {
        TotalSessionCount++;
        DaySessionCount = new DateTime(LastUpdatedTime).Day == now.Day ? DaySessionCount + 1 : 0;
    }

    public void SetUsername(string username) => SavedUsername = username;

    /// <remarks>Clamps the number, because a friend's server may send any value.</remarks>
    public void SetTrophies(int trophies)
    {
        SavedMostTrophies = MostTrophies;
        SavedTrophies = Math.Clamp(trophies, 0, DuelDocument.MaxTrophies);
    }

    public void SetCountry(string code, string name)
    {
        CountryCode = code;
        CountryName = name;
    }

    public CurrencyAmount[] GetCurrencies() => Currencies;

    public void OnCurrencyChanged(CurrencyAmount amount)
    {
        var index = Array.FindIndex(Currencies, known => known.Currency == amount.Currency);
        if (index < 0) Currencies = [.. Currencies, amount];
        else Currencies[index] = amount;
    }

    public void AddWare(Ware ware)
    {
        if (!Inventory.HasWare(ware)) UndiscoveredInventory.AddWare(ware);
        Inventory.AddWare(ware);
    }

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

    public void UnequipWare(Ware ware)
    {
        if (!Inventory.HasWare(ware)) throw new InvalidOperationException("Player does not have ware");
        if (Look.HasLookContent(ware)) CurrentLook?.Unequip(ware);
        else EquippedInventory.RemoveWare(ware);
    }

    public override Ball[] GetBalls() =>
        [.. (EquippedInventory.GetItemsFromWares<Ball>() is { Count: > 0 } balls ? balls : DefaultInventory.GetItemsFromWares<Ball>())];

    public override AvatarView GetAvatarView() => _avatarView.At(ChallengeLevel);

    /// <summary>Returns a copy of the current look, completed with the default wares.</summary>
    public Look GetMergedLook()
    {
        var look = CurrentLook?.Copy() ?? new();
        look.FillInDefaultWares(DefaultInventory);
        return look;
    }

    /// <summary>Like <see cref="GetMergedLook"/>, but including the stones.</summary>
    public Look GetFullMergedLook()
    {
        var look = GetMergedLook();
        var balls = EquippedInventory.GetWares<Ball>();
        Look.FillInDefaults<Ball>(balls, DefaultInventory.Wares);
        look.Inventory.Wares.AddRange(balls);
        return look;
    }

    public override Loadout.ILoadout GetLoadout()
    {
        Loadout.Source = this;
        return Loadout;
    }

    public override List<Powerup?> GetPowerups() => SavedUnlockedPowerUps.ConvertAll(_assets.GetComponent<Powerup>);

    public void UnlockPowerup(Powerup powerup) => SavedUnlockedPowerUps.AddUnique(powerup.ID);

    public void RemoveUnlockedPowerUp(string id) => SavedUnlockedPowerUps.Remove(id);

    /// <summary>Unlocks a powerup, marks it as learnt, and gives the player one.</summary>
    public void FullyUnlockPowerup(string id)
    {
        if (_assets.GetComponent<Powerup>(id) is not { } powerup) return;
        UnlockPowerup(powerup);
        AddTutoredPowerUp(powerup);
        AddMultiWare(powerup.Ware.OfAmount(1));
    }

    public void AddTutoredPowerUp(Powerup powerup) => SavedTutoredPowerups.AddUnique(powerup.ID);

    public bool IsBoosterUnlocked(string boosterId) => SavedTutoredPowerups.Contains(boosterId);

    /// <summary>Returns a boost that the player owns but hasn't learnt to use yet, or null.</summary>
    public Powerup? FindNewBoost() => MultiWareInventory.MultiItems
        .Select(static item => item.Ware?.GetContent<Powerup>())
        .FirstOrDefault(powerup => powerup is { IsPerk: false } && BoostKind.Find(powerup.ID) != null && !IsBoosterUnlocked(powerup.ID));

    public int GetPowerupAmount(Powerup powerup) => FindMultiWare(powerup).Amount;

    public bool HasPowerupAvailable(Powerup powerup) => GetPowerupAmount(powerup) > 0;

    /// <summary>Returns a boost that the player has learnt to use but has run out of, or null.</summary>
    public Powerup? FindSpentBoost() => TutoredPowerUps.Find(powerup => powerup is { IsBoost: true } && !HasPowerupAvailable(powerup));

    /// <summary>Uses up one boost. Perks aren't used up.</summary>
    public void ConsumePowerup(Powerup powerup)
    {
        if (powerup.IsPerk) return;
        if (!HasPowerupAvailable(powerup))
        {
            Log.Error($"Attempting to consume powerup {powerup.ID} with amount of 0");
            return;
        }
        MultiWareInventory.RemoveMultiWare(FindMultiWare(powerup) with { Amount = 1 });
        if (SpentBoosts is { IsPlaying: true } duel) duel.Boosts.Add(powerup.ID);
    }

    /// <summary>Gives back a boost that was used in the last duel, because the duel didn't count. Each use is given back only once.</summary>
    public void ReturnBoost(string id)
    {
        if (SpentBoosts?.Boosts.Remove(id) == true && _assets.GetComponent<Powerup>(id) is { } boost)
            MultiWareInventory.AddMultiWare(FindMultiWare(boost) with { Amount = 1 });
    }

    /// <summary>Gives the player the perk if they have opened a star box but don't have it yet.</summary>
    public void TryForcePerkToPlayer(AssetRepository assets)
    {
        var hasOpenedStarBox = GachaBoxLevel >= 1;
        if (!hasOpenedStarBox || assets.GetStageasset<Ware>(BoostKind.Perk.WareId) is not { } ware) return;
        var perk = ware.OfAmount(1);
        if (!MultiWareInventory.HasMultiWare(perk)) MultiWareInventory.AddMultiWare(perk);
    }

    public void UnlockShards() => ShardsUnlocked = true;

    public void UnlockPerks() => PerksUnlocked = true;

    public void StarBoxOpened() => GachaBoxLevel = 1;

    public void IncreaseKeepPlayingCount() => NumberOfFreeKeepPlaying++;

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

    private MultiWare FindMultiWare(Powerup powerup) => MultiWareInventory.MultiItems.Find(item => Powerup.Equals(item.Ware?.GetContent<Powerup>(), powerup));

    private void RaisePowerupAmountChanged(MultiWare item)
    {
        if (item.Ware?.GetContent<Powerup>() is { } powerup) OnPowerupAmountChanged?.Invoke(powerup, item.Amount);
    }

    /// <summary>Adds a powerup to the loadout when the player gets it for the first time, if there is a free slot.</summary>
    private void EquipNewPowerup(MultiWare item)
    {
        if (item.Ware?.GetContent<Powerup>() is not { } powerup) return;
        if (!powerup.IsPerk)
        {
            Loadout.EquipBoost(powerup);
            return;
        }
        var isOnlyPerk = MultiWareInventory.MultiItems.Count(static item => item.Ware?.GetTag() == Powerup.PerkTag) == 1;
        if (!isOnlyPerk) return;
        AddWare(item.Ware);
        Loadout.EquipPerk(powerup);
    }

    /// <summary>Returns the same object every time, so that the caller can compare it.</summary>
    private EditableLook GetEditableLook(Look look)
    {
        if (_editableLooks.TryGetValue(look, out var existing)) return existing;
        var editable = new EditableLook(look, DefaultInventory);
        _editableLooks.Add(look, editable);
        return editable;
    }
}
