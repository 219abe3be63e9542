using System.Globalization;

namespace Varnolo.Config;

/// <summary>Parses enum values that are stored by name in tables and saves.</summary>
public static class TableNames
{
    /// <summary>Returns the value with exactly this name or decimal number, otherwise the default value, which means "none".</summary>
    public static T Read<T>(string? name) where T : struct, Enum
    {
        name = name?.Trim();
        if (int.TryParse(name, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number)) return (T)Enum.ToObject(typeof(T), number);
        return Enum.GetNames<T>().Contains(name) ? Enum.Parse<T>(name!) : default;
    }
}
