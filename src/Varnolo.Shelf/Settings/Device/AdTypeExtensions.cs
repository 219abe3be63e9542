/*
 * Parses ad types regardless of case; IsDefined also rejects undefined numbers, which TryParse
 * accepts.
 */
namespace Varnolo.Settings.Device;

internal static class AdTypeExtensions
{
    public static AdType ParseAdType(string text) =>
        Enum.TryParse<AdType>(text, ignoreCase: true, out var type) && Enum.IsDefined(type) ? type : throw new ArgumentException($"Invalid AdType: {text}");
}
