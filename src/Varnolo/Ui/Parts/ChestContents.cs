/*
 * Turns a chest's potential prizes into rewards, each with an icon and a text for its amount or
 * range.
 */
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Economy.Chests;
using Varnolo.Players.Prizes;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Lists what a chest may contain, for players who are thinking about buying it.</summary>
internal static class ChestContents
{
    /// <summary>
    /// Prizes after the fifth are left out without a hint, so the order from GetPotentialItems
    /// decides which ones are shown.
    /// </summary>
    private const int MaxItems = 5;

    public static Reward[] Describe(Chest chest, SpriteRepository? sprites) =>
    [
        .. chest.GetPotentialItems().Take(MaxItems)
            .Select(prize => new Reward(sprites?.GetIconFor(prize.Type, prize.Name) ?? MenuIcons.Mystery, Write(prize))),
    ];

    /// <summary>
    /// The equality case must come first, or a fixed 30 minutes would read as a range from 30 to
    /// 30. Only endless lives are written from the numbers; other types use the prepared Display
    /// text, where the default case turns "10-20" into "10–20".
    /// </summary>
    private static CombinedText Write(ChestPotentialPrize prize) => prize.Type switch
    {
        Prize.Type.InfiniteLives when prize.GuaranteedAmount == prize.Maximal => WriteMinutes(prize.Maximal),
        Prize.Type.InfiniteLives => Phrases.NumberRange(WriteMinutes(prize.GuaranteedAmount), WriteMinutes(prize.Maximal)),
        Prize.Type.MultiWare or Prize.Type.Ware or Prize.Type.Life => Phrases.NumberTimes(CombinedText.Untranslated(prize.Display)),
        _ => CombinedText.Untranslated(prize.Display.Replace('-', '–')),
    };

    private static CombinedText WriteMinutes(int minutes) => Numbers.WriteLength(TimeSpan.FromMinutes(minutes));
}
