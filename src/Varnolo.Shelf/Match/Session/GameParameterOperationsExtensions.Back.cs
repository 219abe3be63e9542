/*
 * Flattens a match, which has a list of rounds with their own modifiers, into a single
 * GameParameters. ConvertToGameParameters does the work and gets the bot, the boosts and the board
 * from the private helpers, while TryConvertToGameParameters runs the same conversion through Try.
 * Only the first round supplies the bot, the target score and the board; later rounds merely add
 * to the number of rounds. No state is kept between calls.
 */
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Loadouts;
using MatchConfig = Varnolo.Match.Older.MatchConfig;

namespace Varnolo.Match.Session;

/// <summary>Converts the parameters of matches back to <see cref="GameParameters"/>.</summary>
internal static partial class GameParameterOperationsExtensions
{
    extension(GameParameterOperations)
    {
        public static bool TryConvertToGameParameters(MatchParameters match, out GameParameters? game) =>
            GameParameterOperations.Try(() => GameParameterOperations.ConvertToGameParameters(match), "MatchParameters to GameParameters", out game);

        /// <summary>Converts a match to <see cref="GameParameters"/>, for code that doesn't support <see cref="MatchParameters"/>.</summary>
        public static GameParameters ConvertToGameParameters(MatchParameters match)
        {
            ArgumentNullException.ThrowIfNull(match);
            var rounds = match.RoundParameters;
            var ai = GameParameterOperations.FindAIConfig(rounds.FirstOrDefault());
            var timed = match.FindModifier(MatchModifierType.TimedMode) as TimedModeModifier;
            // One entry on either side is enough. A missing inventory or item list fails the
            // pattern, so it counts as having no items.
            var hasItems = match.PlayerMatchInventory?.Items is { Count: > 0 } || match.OpponentMatchInventory?.Items is { Count: > 0 };
            // Missing parts become defaults instead of errors. Level is 1 unless the metadata is
            // that of a PvE match, and a bot without a depth override searches to depth 1. No
            // rounds give a disabled RoundBased with 1 round, one round gives the same, and three
            // give an enabled one with 3.
            return new()
            {
                GameId = match.MatchId,
                Type = GameTypeOperations.ConvertGameModeToGameType(match.GameMode, match.Metadata),
                MatchConfig = GameParameterOperations.DescribeMatch(match),
                Level = (match.Metadata as PvEMatchMetadata)?.SagaLevel ?? 1,
                PlayerBoosts = GameParameterOperations.ToBoosts(match.PlayerMatchInventory),
                OpponentBoosts = GameParameterOperations.ToBoosts(match.OpponentMatchInventory),
                Ai = ai == null ? default : new() { Difficulty = ai.MinBotDifficulty, SearchDepth = ai.SearchDepthOverride ?? 1 },
                TimedTurns = timed == null ? default : new(Enabled: true, timed.InitialTimerDuration, timed.TimeExtensionSeconds),
                Powerups = new PowerupSettings(Enabled: hasItems, PowerupType.Consumable),
                RoundBased = new RoundSettings(Enabled: rounds.Length > 1, Rounds: Math.Max(1, rounds.Length)),
                DynamicEnhancements = ai == null ? default : new(ai.BoostUsageDifficultyDecrease, ai.KeepPlayingDifficultyDecrease),
                Stars = new(Enabled: true, MaxStars: 3),
            };
        }

        /// <summary>Returns the settings of the round's bot, or null if the opponent is a person.</summary>
        private static AIConfig? FindAIConfig(RoundParameters? round)
        {
            // The name and the type of the config must both fit, so an AI modifier with another
            // kind of config is passed over and the search goes on. A missing round or modifier
            // list gives null.
            var modifier = round?.RoundModifiers?.Find(static modifier => modifier is { Name: RoundModifierType.AI, ModifierConfig: AIConfig });
            return modifier?.ModifierConfig as AIConfig;
        }

        // Returns an empty list, not null, without an inventory or items. The filter looks at the
        // converted ID, so it has to come after the conversion. Items of the same kind stay
        // separate entries.
        private static List<BoostData> ToBoosts(MatchInventory? inventory) =>
            [.. (inventory?.Items ?? []).Select(static item => new BoostData(GameParameterOperations.ConvertBoostTypeToBoostId(item.Id), item.Count))
                .Where(static boost => boost.Id != "")];

        private static MatchConfig DescribeMatch(MatchParameters match)
        {
            var round = match.RoundParameters.FirstOrDefault();
            // Has at least SlotCount entries whatever the layout, which keeps the indexes and
            // ranges below within bounds. The player's slots come before PlayerStore, and the
            // opponent's lie between the two stores. Each range copies its part of the array.
            var counts = GameParameterOperations.GetStoneCounts(round?.BoardLayout);
            return new()
            {
                StartingPlayerId = match.StartingPlayerId,
                Player1Id = match.PlayerId,
                Player2Id = match.OpponentId,
                MatchId = match.MatchId,
                BallCountGoal = round?.TargetScore ?? 24,
                Player1SlotDesign = counts[..BoardStateData.PlayerStore],
                Player1Store = counts[BoardStateData.PlayerStore],
                Player2SlotDesign = counts[(BoardStateData.PlayerStore + 1)..BoardStateData.OpponentStore],
                Player2Store = counts[BoardStateData.OpponentStore],
            };
        }

        /// <summary>
        /// Returns the stones in each slot. Only custom layouts define them; for the others, it's an ordinary board. Without a valid layout, the board
        /// is empty.
        /// </summary>
        private static int[] GetStoneCounts(BoardLayout? layout)
        {
            const int StonesPerPit = 4;
            // The order matters: the second case catches custom layouts whose counts are missing
            // or too short, and null, which would otherwise get a full board from the last one.
            // The first case returns the layout's own array, so callers must not write to it.
            return layout switch
            {
                CustomBoardLayout { SlotStoneCounts: { Length: >= BoardStateData.SlotCount } counts } => counts,
                CustomBoardLayout or null => new int[BoardStateData.SlotCount],
                _ => [.. Enumerable.Range(0, BoardStateData.SlotCount).Select(static slot => BoardStateOperations.IsPlayableSlot(slot) ? StonesPerPit : 0)],
            };
        }
    }
}
