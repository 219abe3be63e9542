using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Loadouts;

// Loadouts are saved as the IDs of what is in the slots.
[JsonObject(MemberSerialization.OptIn)]
public sealed partial class Loadout
{
    // The IDs in the last save. AfterLoad fills the slots from them, and BeforeSave updates them.
    [JsonProperty("balls")] private List<string> _balls = [""];
    [JsonProperty("boosts")] private List<string> _boosts = [""];
    [JsonProperty("perk")] private string _perk = "";

    /// <summary>Updates the saved IDs. An unknown ID stays in its slot until the player equips something else there.</summary>
    public void BeforeSave(AssetRepository assets)
    {
        _boosts = GetSavedIds(Boosts, _boosts, static powerup => powerup.ID, assets.GetComponent<Powerup>);
        _balls = GetSavedIds(Balls, _balls, static ball => ball.ID, assets.GetComponent<Ball>);
        _perk = GetSavedIds([Perk], [_perk], static powerup => powerup.ID, assets.GetComponent<Powerup>)[0];
    }

    /// <summary>Fills the slots from the saved IDs. Unknown IDs leave their slots empty.</summary>
    public void AfterLoad(AssetRepository assets)
    {
        Boosts = _boosts.ConvertAll(assets.GetComponent<Powerup>);
        Balls = _balls.ConvertAll(assets.GetComponent<Ball>);
        Perk = assets.GetComponent<Powerup>(_perk);
    }

    /// <summary>Returns the IDs of the items in the slots. An empty slot keeps its saved ID if that one is unknown.</summary>
    private static List<string> GetSavedIds<T>(List<T?> slots, List<string> savedIds, Func<T, string> idOf, Func<string, T?> find) where T : class
    {
        return [.. slots.Select((item, slot) => item == null ? GetUnknownId(slot) : idOf(item))];

        string GetUnknownId(int slot)
        {
            var savedId = savedIds.ElementAtOrDefault(slot) ?? "";
            var isUnknown = find(savedId) == null;
            return isUnknown ? savedId : "";
        }
    }
}
