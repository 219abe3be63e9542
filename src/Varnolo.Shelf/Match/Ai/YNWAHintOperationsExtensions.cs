using Varnolo.Core.Utilities;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai;

/// <summary>Members of <see cref="YNWAHintOperations"/> that the game doesn't use.</summary>
internal static class YNWAHintOperationsExtensions
{
    extension(YNWAHintOperations)
    {
        /// <summary>
        /// Draws whether to show a hint, with <see cref="HintConfig.Frequency"/> as the chance in percent. The board doesn't call this: it uses the same number
        /// as the maximum number of hints.
        /// </summary>
        public static bool ShouldShowYNWAHint(HintConfig? hintConfig)
        {
            if (hintConfig == null) return false;
            var percentage = hintConfig.Frequency;
            return ThreadSafeRandom.Range(0, 100) < percentage;
        }
    }
}
