using Varnolo.Core.Utilities;
using Varnolo.Debug.Overlay;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;

namespace Bench.Flows;

/// <summary>Checks that progress increases after a win, and only decreases because of a lost level, an opened chest or a purchase.</summary>
sealed class ProgressRules(Accounts accounts, Action<string> reportFault)
{
    private readonly List<LevelOutcome> _settledLevels = [];
    private State? _lastState;
    private PlayerState _progress = null!;
    private PlayerProfile _player = null!;
    private Lives _lives = null!;

    /// <summary>Whether the program was closed during a match. If so, the player may lose a life or a streak although no lost match was recorded.</summary>
    private bool _hasQuitMatch;

    /// <summary>Everything that a player can lose or gain, at one moment.</summary>
    private sealed record State
    {
        public required int Level { get; init; }

        /// <summary>The stars of all levels.</summary>
        public required int Stars { get; init; }

        /// <summary>The level of the next chest on the map.</summary>
        public required int BossChest { get; init; }

        /// <summary>The stars collected for the next star chest.</summary>
        public required int ChestStars { get; init; }

        public required int PiggyBankGems { get; init; }

        /// <summary>The lives, including the one reserved for the current match.</summary>
        public required int Lives { get; init; }

        /// <summary>When the infinite lives end, in ticks.</summary>
        public required long InfiniteLivesEnd { get; init; }

        /// <summary>The levels won in a row, or 0 if no event is active.</summary>
        public required int Streak { get; init; }

        public required string LastDuel { get; init; }

        public required int OpenedChests { get; init; }

        public required int Purchases { get; init; }
    }

    /// <summary>The number of matches that have been settled.</summary>
    public int Levels { get; private set; }

    /// <summary>Checks the progress after the program has started. The player may only have lost what was at stake when it was last closed.</summary>
    public void Open()
    {
        _progress = GameServices.Find<PlayerState>()!;
        _player = GameServices.Find<CharacterManager>()!.Player;
        _lives = GameServices.Find<Lives>()!;
        GameServices.Find<GameEvent>()!.OnLevelSettled += _settledLevels.Add;
        Check(_hasQuitMatch);
        _hasQuitMatch = false;
    }

    /// <summary>Records whether the program closes during a match.</summary>
    /// <param name="crashes">Whether the program crashes. If so, levels settled while it shuts down don't count.</param>
    public void Close(bool crashes)
    {
        if (crashes) GameServices.Find<GameEvent>()!.OnLevelSettled -= _settledLevels.Add;
        _hasQuitMatch = GameServices.Find<GameModeManager>()!.IsInGame;
    }

    /// <summary>Called after each frame, and when the program has closed.</summary>
    /// <returns>Whether there is anything new to save.</returns>
    public bool Check(bool hasQuitMatch = false)
    {
        var state = Read();
        // A level that is won again may change nothing but the reserved life, which isn't part of the state.
        var hasChanged = state != _lastState || _settledLevels.Count > 0;
        if (_lastState is { } last) Compare(last, state, hasQuitMatch);
        _lastState = state;
        Levels += _settledLevels.Count;
        if (_settledLevels.Count > 0) _hasQuitMatch = false;
        _settledLevels.Clear();
        return hasChanged;
    }

    private State Read()
    {
        var lives = _lives.SagaLives!;
        return new()
        {
            Level = _progress.NextLevel,
            Stars = _progress.TotalStars,
            BossChest = _progress.NextBossChest,
            ChestStars = _player.Stars,
            PiggyBankGems = _player.PiggyBankData.JewelAmount,
            Lives = lives.CurrentLives,
            InfiniteLivesEnd = lives.InfiniteLivesEnd,
            Streak = ReadStreak(),
            LastDuel = _player.LastDuelId,
            OpenedChests = accounts.Chests,
            Purchases = accounts.Purchases,
        };
    }

    private static int ReadStreak() => GameServices.Find<IStreakFusionService>()?.Active?.CurrentStreak ?? 0;

    private void Compare(State last, State now, bool hasQuitMatch)
    {
        // A lost duel also costs a life, but it doesn't settle a level.
        var mayHaveLostDuel = now.LastDuel != last.LastDuel;
        var allowedLosses = _settledLevels.Count(static level => !level.IsWon) + (hasQuitMatch || mayHaveLostDuel ? 1 : 0);
        var hasOpenedChest = now.OpenedChests > last.OpenedChests;
        var hasNextBossChest = now.BossChest > last.BossChest && hasOpenedChest;
        var hasEmptiedStarChest = now.ChestStars == 0 && hasOpenedChest;
        var earnedChestStars = _settledLevels.Sum(static level => level.ChestStars);
        var hadInfiniteLives = last.InfiniteLivesEnd > GameClock.UtcNow.AddSeconds(1).Ticks;
        var hasStreakEnded = now.Streak == 0 && !IsStreakActive;

        Require(now.Level >= last.Level, "level", last.Level, now.Level);
        Require(now.Stars >= last.Stars, "stars", last.Stars, now.Stars);
        Require(now.BossChest == last.BossChest || hasNextBossChest, "boss chest", last.BossChest, now.BossChest);
        Require(now.ChestStars == last.ChestStars + earnedChestStars || hasEmptiedStarChest, "stars in the chest", last.ChestStars, now.ChestStars);
        Require(now.PiggyBankGems >= last.PiggyBankGems || now.Purchases > last.Purchases, "piggy bank", last.PiggyBankGems, now.PiggyBankGems);
        Require(now.Lives >= last.Lives - allowedLosses, "lives", last.Lives, now.Lives);
        Require(now.InfiniteLivesEnd >= last.InfiniteLivesEnd || !hadInfiniteLives, "end of endless lives", last.InfiniteLivesEnd, now.InfiniteLivesEnd);
        Require(now.Streak >= last.Streak || allowedLosses > 0 || hasStreakEnded, "streak", last.Streak, now.Streak);
        foreach (var level in _settledLevels.Where(static level => level.IsWon))
        {
            var isCounted = now.Level > level.Level && _progress.GetRank(level.Level) >= level.Stars;
            if (!isCounted) reportFault($"{level} was won, but has not counted");
        }
    }

    private static bool IsStreakActive => GameServices.Find<IStreakFusionService>()?.Active != null;

    private void Require(bool holds, string name, long before, long after)
    {
        if (!holds) reportFault($"{name}: {before} -> {after}");
    }
}
