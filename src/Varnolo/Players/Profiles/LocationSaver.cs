using System.Globalization;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Players.Profiles;

/// <summary>The player's country, in the form of a web service's response.</summary>
/// <param name="Status">200 if the country is known, otherwise 404.</param>
internal readonly record struct Geolocation(int Status, string CountryCode = "", string CountryName = "");

/// <summary>Reads the region from this machine's settings. Nothing is sent over the network.</summary>
internal sealed class LocationFetcher
{
    private const int NotFound = 404;

    /// <summary>The region code of the invariant culture.</summary>
    private const string InvariantCode = "IV";

    public Task<Geolocation> FetchLocationAsync()
    {
        var country = FindCountry();
        var location = country == null
            ? new Geolocation(NotFound)
            : new Geolocation(LocationSaver.SuccessCode, country.TwoLetterISORegionName, country.EnglishName);
        return Task.FromResult(location);
    }

    private static RegionInfo? FindCountry()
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
    internal const int SuccessCode = 200;

    private readonly LocationFetcher _locationFetcher = new();

    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    protected override async Task OnInitialize()
    {
        var location = await _locationFetcher.FetchLocationAsync();
        var player = await PlayerProfileLoader.Initialize();
        if (location.Status != SuccessCode || player.CountryCode == location.CountryCode) return;
        player.SetCountry(location.CountryCode, location.CountryName);
        SaveGame.ScheduleSave();
    }
}
