/*
 * Completes a GameParameters record in two steps, each of which returns a changed copy and leaves
 * its argument as it was. Saga calls AddPlayers first and AddLevel second, and that order matters:
 * AddPlayers creates new MatchConfig and Ai objects, while AddLevel only extends the ones it
 * receives. In the reverse order, the level's goal, boards and bot difficulty would be lost. Both
 * steps read the tables and the player's data from the shared SagaWorld.
 */
using Varnolo.Core.Utilities;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Match.Session.Sagas;

/// <summary>Describes levels with <see cref="GameParameters"/>, for boards that don't read the tables themselves.</summary>
internal sealed class GameParametersBuilder(SagaWorld world)
{
    /// <summary>Adds the player with their equipment, and the opponent's bot.</summary>
    public GameParameters AddPlayers(GameParameters parameters) => parameters with
    {
        MatchConfig = new()
        {
            Player1Id = world.Player.PlayerId,
            Player2Id = CharacterProfile.BotId,
            MatchId = GameParameterOperations.CreateMatchId(nameof(GameType.Saga)),
        },
        Ai = new()
        {
            MinYieldingTimeSeconds = world.General.SagaBotMinYieldingTimeSeconds,
            MaxYieldingTimeSeconds = world.General.SagaBotMaxYieldingTimeSeconds,
            ThinkingTimeoutSeconds = world.General.SagaBotThinkingTimeoutSeconds,
        },
        PlayerBoosts = [.. world.Player.GetEquippedBoosts()],
        BoardID = world.Wallet.GetEquippedId(WalletConst.BoardCosmeticID),
        PlayerStoneID = world.Wallet.GetEquippedId(WalletConst.StoneCosmeticID),
        OpponentStoneID = "default",
    };

    /// <summary>Adds the values from the level's row in the table, adjusted to the player's recent results.</summary>
    public GameParameters AddLevel(GameParameters parameters, int level)
    {
        var factors = world.Difficulty.GetFactors(level);
        // The row is eased by the number of attempts before anything is read from it, so every row
        // value used below is the eased one.
        var row = world.LevelParameters.GetLevelParameters(level).EaseAfter(world.Difficulty.CountAttempts(level));
        // Drawn anew on each call, so two descriptions of the same level can differ. The change is
        // added after the draw and can take the result out of the row's range. A draw of 2 with a
        // change of -3 gives -1, which Math.Max below turns into 0.
        var difficulty = Random.Range(row.MinBotDifficulty, row.MaxBotDifficulty) + factors.DifficultyChange;
        // These values replace any that fixed parameters from Saga's Provider have set, including
        // RoundBased, which goes back to its default on levels without a boss. A row with 0
        // TurnSeconds turns the turn timer off.
        return parameters with
        {
            MatchConfig = parameters.MatchConfig with
            {
                StartingPlayerId = DrawStartingPlayer(row.StartingPlayerChance * factors.StartingChanceMultiplier),
                BallCountGoal = row.WinTargetScore,
                Player1SlotDesign = row.Player1Board,
                Player2SlotDesign = row.Player2Board,
                Player1Store = row.Player1Store,
                Player2Store = row.Player2Store,
            },
            TimedTurns = new TimedTurns(Enabled: row.TurnSeconds > 0, TimePerTurn: row.TurnSeconds, OpponentTimeBuffer: 0),
            RoundBased = Saga.IsBoss(level) ? new RoundSettings(Enabled: true, Saga.BossRounds) : default,
            DynamicEnhancements = new DynamicEnhancements(row.BoostUsageDifficultyReduce, row.KeepPlayingDifficultyReduce),
            Ai = parameters.Ai with
            {
                PowerupsStoreCountDifferenceThreshold = row.PowerupsStoreCountDifferenceThreshold,
                Difficulty = Math.Max(0, difficulty),
                SearchDepth = row.SearchDepth + factors.LookaheadIncrease,
            },
        };
    }

    /// <param name="chance">The probability that the player starts, from 0 to 1.</param>
    private string DrawStartingPlayer(float chance)
    {
        // The feature only ever raises the chance: .3 becomes .5, but .8 stays .8.
        if (world.IsOn("ForceRandomStart")) chance = Math.Max(chance, .5f);
        // Both results must match the IDs that AddPlayers has put into Player1Id and Player2Id.
        return CoreU.RawRoll(chance) ? world.Player.PlayerId : CharacterProfile.BotId;
    }
}
