using Varnolo.Core.Utilities;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai;

/// <summary>Members of <see cref="YNWAHintOperations"/> that the game doesn't use.</summary>
internal static class YNWAHintOperationsExtensions
{
    extension(YNWAHintOperations)
    {
        /// <summary>
        /// Decides at random whether to show a hint, for callers that use <see cref="HintConfig.Frequency"/> as a percentage. The board uses it as the maximum
        /// number of hints instead.
        /// </summary>
        public static bool ShouldShowYNWAHint(HintConfig? hintConfig)
        {
            if (hintConfig == null) return false;
            var percentage = hintConfig.Frequency;
            return ThreadSafeRandom.Range(0, 100) < percentage;
        }
    }
}
