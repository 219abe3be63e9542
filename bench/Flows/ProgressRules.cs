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

    /// <param name="Lives">Includes the life reserved for the current match.</param>
    /// <param name="Streak">0 if no event is active.</param>
    private sealed record State(
        int Level, int Stars, int BossChest, int ChestStars, int Piggy, int Lives, long EndlessLives, int Streak, string Duel, int Chests,
        int Purchases);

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
        return new(
            _progress.NextLevel, _progress.TotalStars, _progress.NextBossChest, _player.Stars, _player.PiggyBankData.JewelAmount,
            lives.CurrentLives, lives.InfiniteLivesEnd,
            GameServices.Find<IStreakFusionService>() is { } streaks && streaks.IsActive(out _, out var streak) ? streak : 0,
            _player.LastDuelId, accounts.Chests, accounts.Purchases);
    }

    private void Compare(State last, State now, bool hasQuitMatch)
    {
        var lostLevels = _settledLevels.Count(static level => !level.IsWon);
        var allowedLosses = lostLevels + (hasQuitMatch || now.Duel != last.Duel ? 1 : 0);
        var hasOpenedChest = now.Chests > last.Chests;
        Require(now.Level >= last.Level, "level", last.Level, now.Level);
        Require(now.Stars >= last.Stars, "stars", last.Stars, now.Stars);
        Require(now.BossChest == last.BossChest || now.BossChest > last.BossChest && hasOpenedChest, "boss chest", last.BossChest, now.BossChest);
        Require(now.ChestStars == last.ChestStars + _settledLevels.Sum(static level => level.ChestStars) || now.ChestStars == 0 && hasOpenedChest,
            "stars in the chest", last.ChestStars, now.ChestStars);
        Require(now.Piggy >= last.Piggy || now.Purchases > last.Purchases, "piggy bank", last.Piggy, now.Piggy);
        Require(now.Lives >= last.Lives - allowedLosses, "lives", last.Lives, now.Lives);
        Require(now.EndlessLives >= last.EndlessLives || last.EndlessLives <= GameClock.UtcNow.AddSeconds(1).Ticks,
            "end of endless lives", last.EndlessLives, now.EndlessLives);
        Require(now.Streak >= last.Streak || allowedLosses > 0 || now.Streak == 0 && !IsStreakActive, "streak", last.Streak, now.Streak);
        foreach (var level in _settledLevels)
            if (level.IsWon && (now.Level <= level.Level || _progress.GetRank(level.Level) < level.Stars)) reportFault($"{level} was won, but has not counted");
    }

    private static bool IsStreakActive => GameServices.Find<IStreakFusionService>()?.IsActive() == true;

    private void Require(bool holds, string name, long before, long after)
    {
        if (!holds) reportFault($"{name}: {before} -> {after}");
    }
}
