namespace Varnolo.Players.Profiles;

/// <summary>The player's country, in the form of a web service's response.</summary>
/// <param name="Status">200 if the country is known, otherwise 404.</param>
internal readonly record struct Geolocation(int Status, string CountryCode = "", string CountryName = "");

/// <summary>Returns the player's country from this machine's settings, for code that expects a web service.</summary>
internal sealed class LocationFetcher
{
    public const int SuccessCode = 200;
    private const int NotFound = 404;

    public Task<Geolocation> FetchLocationAsync()
    {
        var country = PlayerCountry.Find();
        var location = country == null
            ? new Geolocation(NotFound)
            : new Geolocation(SuccessCode, country.TwoLetterISORegionName, country.EnglishName);
        return Task.FromResult(location);
    }
}
