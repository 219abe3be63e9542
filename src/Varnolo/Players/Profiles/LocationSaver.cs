using System.Globalization;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Players.Profiles;

/// <summary>Where a player is, as far as anybody needs to know it.</summary>
/// <param name="Status">200 when the country is known.</param>
internal readonly record struct Geolocation(int Status, string CountryCode = "", string CountryName = "");

/// <summary>Asks this machine for its region; nobody outside is told anything.</summary>
internal sealed class LocationFetcher
{
    private const int NotFound = 404;

    public Task<Geolocation> FetchLocationAsync()
    {
        // The thread's own culture says nothing: it is the same everywhere.
        var culture = PlayerCulture.Region;
        try
        {
            // A language alone would pass for the country with the same letters, as Arabic for Argentina.
            var region = new RegionInfo(culture.IsNeutralCulture ? "" : culture.Name);
            return Task.FromResult(region.TwoLetterISORegionName is [>= 'A' and <= 'Z', >= 'A' and <= 'Z'] code && code != "IV"
                ? new Geolocation(LocationSaver.SuccessCode, code, region.EnglishName)
                : new(NotFound));
        }
        catch (ArgumentException)
        {
            Log.Info("[LocationFetcher] This machine is set to no country");
            return Task.FromResult(new Geolocation(NotFound));
        }
    }
}

/// <summary>Puts the player's country on his card: by it he finds the leaderboard of those around him.</summary>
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
