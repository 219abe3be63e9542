using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU"/> that the game doesn't use.</summary>
internal static partial class CoreUExtensions
{
    extension(CoreU)
    {
        /// <summary>Formats a number with digit grouping for the player's culture, such as 1,234,567.</summary>
        public static string Comma<T>(T value) where T : IBinaryInteger<T> => value.ToString("n0", PlayerCulture.Current);

        /// <summary>Formats a number without digit grouping, such as 1234567.</summary>
        public static string NonComma<T>(T value) where T : IBinaryInteger<T> => value.ToString("d", null);

        public static string TitleToSnake(string text) => text.Replace(' ', '_').ToLowerInvariant();

        public static bool IsNumeric(string? text) => decimal.TryParse(text, out _);

        /// <summary>Whether the text contains at least one letter.</summary>
        public static bool IsAlphabetic(string? text) => text?.Any(char.IsLetter) == true;
    }
}
