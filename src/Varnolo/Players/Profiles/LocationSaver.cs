using System.Globalization;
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
        try
        {
            var region = RegionInfo.CurrentRegion;
            return Task.FromResult(region.TwoLetterISORegionName is [>= 'A' and <= 'Z', >= 'A' and <= 'Z'] code && code != "IV"
                ? new Geolocation(LocationSaver.SuccessCode, code, region.EnglishName)
                : new(NotFound));
        }
        catch (ArgumentException exception)
        {
            Log.Error($"[LocationFetcher] Error fetching geolocation data: {exception.Message}");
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
