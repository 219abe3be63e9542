using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;
using Varnolo.Avatars.Rig;
using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Profiles;

// Converts saved IDs to objects and back. Unknown IDs and fields are written back unchanged.
public sealed partial class PlayerProfile
{
    private static readonly JsonSerializer Serializer = JsonSerializer.Create(new()
    {
        ObjectCreationHandling = ObjectCreationHandling.Replace,
        NullValueHandling = NullValueHandling.Ignore,
    });

    private static readonly HashSet<string> FieldNames =
        [.. ((JsonObjectContract)Serializer.ContractResolver.ResolveContract(typeof(PlayerProfile))).Properties.Select(static field => field.PropertyName!)];

    /// <summary>The loaded fields that this version of the game doesn't know or can't read. They are saved unchanged.</summary>
    private readonly Dictionary<string, JToken> _preservedFields = [];

    /// <summary>Returns the profile as JSON. <see cref="BeforeSave"/> must be called first.</summary>
    public string ToJson()
    {
        // Usually there are none, and writing the profile directly is faster.
        if (_preservedFields.Count == 0) return WriteKnownFields();
        var record = JObject.FromObject(this, Serializer);
        foreach (var (name, value) in _preservedFields) record[name] = value;
        return record.ToString(Formatting.None);
    }

    /// <summary>
    /// Loads the fields that the JSON contains and leaves others unchanged. Invalid
    /// fields are skipped. <see cref="AfterLoad"/> must be called afterwards.
    /// </summary>
    public void Overwrite(string json) => Overwrite(JObject.Parse(json));

    /// <summary>
    /// Resets everything to the values of a new player, except for a few fields such as the ID. <see cref="AfterLoad"/> must be called afterwards.
    /// </summary>
    public void Reset()
    {
        var blank = JObject.FromObject(new PlayerProfile(), Serializer);
        foreach (var fieldName in KeptByReset) blank.Remove(fieldName);
        _preservedFields.Clear();
        Overwrite(blank);
    }

    /// <summary>Finds the items for the loaded IDs. Properties whose names begin with "Saved" contain the IDs.</summary>
    public void AfterLoad(AssetRepository assets)
    {
        _assets = assets;
        Currencies = [.. from saved in SavedCurrencies
            let currency = assets.GetStageasset<Currency>(saved.Id)
            where currency != null
            select currency.OfAmount(saved.Amount)];
        EquippedInventory = new(SavedEquippedInventoryIds, assets);
        DefaultLook = new(SavedEquippedInventoryIds, new List<TraitValue>(), assets);
        Inventory = new(SavedInventoryIds, assets);
        UndiscoveredInventory = new(SavedUndiscoveredInventoryIds, assets);
        UndiscoveredMultiWareInventory = new(SavedUndiscoveredMultiWareInventoryIds, assets);
        MultiWareInventory = new(SavedMultiWareInventoryIds, assets);
        Loadout.AfterLoad(assets);
        Looks = SavedSerializableLooks.ConvertAll(saved => Restore(saved, assets));
        _editableLooks.Clear();
        // Ignore the default backdrop. Older saves contain it for every player, so the player didn't choose it.
        _avatarView = new(SavedAvatarControlId, SavedBackdropId == Backdrop.DefaultId ? "" : SavedBackdropId);
    }

    /// <summary>Updates the saved IDs from the items. IDs that this version of the game doesn't know are preserved.</summary>
    public void BeforeSave(AssetRepository assets)
    {
        SavedCurrencies =
        [
            .. Currencies.Select(static amount => new SerializedCurrency(amount.Currency!.ID, amount.Units)),
            .. SavedCurrencies.Where(saved => assets.GetStageasset<Currency>(saved.Id) == null),
        ];
        SavedEquippedInventoryIds = GetSavedIds(EquippedInventory, SavedEquippedInventoryIds);
        SavedInventoryIds = GetSavedIds(Inventory, SavedInventoryIds);
        UpdateUndiscoveredInventoryList();
        SavedUndiscoveredInventoryIds = GetSavedIds(UndiscoveredInventory, SavedUndiscoveredInventoryIds);
        SavedUndiscoveredMultiWareInventoryIds = GetSavedIds(UndiscoveredMultiWareInventory, SavedUndiscoveredMultiWareInventoryIds);
        SavedMultiWareInventoryIds =
        [
            .. MultiWareInventory.MultiItems.Select(static item => new MultiWareInventory.SerializedItem(item.Ware!.ID, item.Amount, item.Tag)),
            .. SavedMultiWareInventoryIds.Where(saved => !IsWare(saved.ID)),
        ];
        Loadout.BeforeSave(assets);
        SavedSerializableLooks = [.. Looks.Select(GetSavedLook)];

        List<string> GetSavedIds(WareInventory inventory, List<string> savedIds) =>
            [.. inventory.Wares.Select(static ware => ware.ID), .. FindUnknown(savedIds)];

        SerializableLook GetSavedLook(Look look, int index)
        {
            // Looks keep their index, so this is the same look in the last save.
            var lastSaved = SavedSerializableLooks.ElementAtOrDefault(index);
            var unknownIds = FindUnknown(lastSaved?.LooksInventoryIds ?? []);
            return new SerializableLook
            {
                // Put unknown wares first. If there are two hats, only the later one is kept when loading, and that must be the player's choice.
                LooksInventoryIds = [.. unknownIds, .. look.Inventory.Wares.Select(static ware => ware.ID)],
                Traits = look.Traits.ConvertAll(static trait => trait.Copy()),
            };
        }

        IEnumerable<string> FindUnknown(List<string> ids) => ids.Where(id => !IsWare(id));

        bool IsWare(string id) => assets.GetStageasset<Ware>(id) != null;
    }

    /// <summary>Removes items that the player no longer owns from the list of new ones.</summary>
    public void UpdateUndiscoveredInventoryList() => UndiscoveredInventory.Wares.RemoveAll(ware => !Inventory.HasWare(ware));

    private static Look Restore(SerializableLook saved, AssetRepository assets)
    {
        var look = new Look([], saved.Traits.ConvertAll(static trait => trait.Copy()), assets);
        look.Inventory.Tag = WareInventory.EquippedTag;
        // Add the pieces one by one, so that only the later of two hats is kept.
        look.Inventory.AddInventory(new(saved.LooksInventoryIds, assets));
        return look;
    }

    private string WriteKnownFields()
    {
        using var text = new StringWriter(CultureInfo.InvariantCulture);
        Serializer.Serialize(text, this);
        return text.ToString();
    }

    private void Overwrite(JObject record)
    {
        foreach (var (name, value) in record)
        {
            if (TryReadField(name, value)) _preservedFields.Remove(name);
            else _preservedFields[name] = value!;
        }
    }

    /// <summary>Loads a single field. Returns false if this version of the game doesn't know it or can't read its value.</summary>
    private bool TryReadField(string name, JToken? value)
    {
        try
        {
            using var reader = new JObject { [name] = value }.CreateReader();
            Serializer.Populate(reader, this);
            return FieldNames.Contains(name);
        }
        catch (Exception exception) when (exception is JsonException or FormatException or OverflowException or InvalidCastException)
        {
            Log.Error($"[PlayerProfile] Could not read the saved field '{name}'; keeping it unchanged: {exception.Message}");
            return false;
        }
    }
}
