using Stagix;

namespace Varnolo.Languages;

/// <summary>Members of <see cref="Combiner"/> that the game doesn't use.</summary>
internal static partial class CombinerExtensions
{
    extension(Combiner)
    {
        public static CombinedText Combine(string singular, string plural, int number) => Combiner.Combine(number == 1 ? singular : plural, number);

        public static CombinedText Combine(string statement, int number) => CombinedText.Get(statement, [CombinedText.Number(number)]);

        public static CombinedText Combine(string statement, string word) => CombinedText.Get(statement, word);

        public static CombinedText Combine(string statement, string[] words) => CombinedText.Get(statement, words);

        public static CombinedText Combine(string statement, object[] values) =>
            CombinedText.Get(statement, Array.ConvertAll(values, static value => Convert.ToString(value, PlayerCulture.Current) ?? ""));
    }
}
