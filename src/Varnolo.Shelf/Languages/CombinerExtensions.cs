using Stagix;

namespace Varnolo.Languages;

/// <summary>Creates texts from a statement with placeholders, and the words or numbers to insert. The game calls <see cref="CombinedText"/> directly.</summary>
internal static partial class CombinerExtensions
{
    extension(Combiner)
    {
        /// <summary>Selects one of two statements by the number, and inserts the number.</summary>
        public static CombinedText Combine(string singular, string plural, int number)
        {
            var statement = number == 1 ? singular : plural;
            return CombinedText.Get(statement, [CombinedText.Number(number)]);
        }

        public static CombinedText Combine(string statement, int number) => CombinedText.Get(statement, [CombinedText.Number(number)]);

        public static CombinedText Combine(string statement, string word) => CombinedText.Get(statement, word);

        public static CombinedText Combine(string statement, string[] words) => CombinedText.Get(statement, words);

        public static CombinedText Combine(string statement, object[] values) =>
            CombinedText.Get(statement, Array.ConvertAll(values, static value => Convert.ToString(value, PlayerCulture.Current) ?? ""));
    }
}
