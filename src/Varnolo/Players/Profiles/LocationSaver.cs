using System.Globalization;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Players.Profiles;

/// <summary>Finds the player's country in this machine's settings. Nothing is sent over the network.</summary>
internal static class PlayerCountry
{
    /// <summary>The region code of the invariant culture.</summary>
    private const string InvariantCode = "IV";

    /// <summary>Returns the player's country, or null if the settings don't contain one.</summary>
    public static RegionInfo? Find()
    {
        // Use the player's own region. The thread's culture is the same on all machines.
        var culture = PlayerCulture.Region;
        try
        {
            // Ignore languages without a region. Their code would be mistaken for a country's: "ar" is Arabic, but also Argentina.
            var region = new RegionInfo(culture.IsNeutralCulture ? "" : culture.Name);
            var code = region.TwoLetterISORegionName;
            var isCountry = code.Length == 2 && code.All(char.IsAsciiLetterUpper) && code != InvariantCode;
            return isCountry ? region : null;
        }
        catch (ArgumentException)
        {
            Log.Info("[LocationFetcher] This machine has no region setting");
            return null;
        }
    }
}

/// <summary>Stores the player's country in their public profile. It determines their regional leaderboard.</summary>
internal sealed partial class LocationSaver() : BaseService(autoInitialize: true)
{
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    protected override async Task OnInitialize()
    {
        var country = PlayerCountry.Find();
        var player = await PlayerProfileLoader.Initialize();
        if (country == null || player.CountryCode == country.TwoLetterISORegionName) return;
        player.SetCountry(country.TwoLetterISORegionName, country.EnglishName);
        SaveGame.ScheduleSave();
    }
}
