using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai;

public interface IAIService : IService
{
    /// <summary>Raised before a bot uses a boost, with the boost's type and the bot's player ID.</summary>
    event Action<string?, string?>? OnBoostAboutToBeUsed;

    /// <summary>Starts controlling the bots of the match that has just started. Does nothing if it has none.</summary>
    void StartMatch();

    /// <summary>Makes the bot that plays against this player a little weaker.</summary>
    void DecreaseBaseDifficulty(string? playerId);
}

/// <summary>
/// Controls the bots. It listens to the match and submits moves through the same input controller as a player. A bot is either the player's
/// opponent or, in a bot match, plays against another bot.
/// </summary>
internal sealed partial class AIService() : BaseService(autoInitialize: false), IAIService, IMoveListener
{
    [Injected] private partial IVarnoloCoreService VarnoloCoreService { get; }
    [Injected] private partial IInputController InputController { get; }
    [Injected] private partial IBotProfileDataProvider BotProfileDataProvider { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    private BotProfiles _botProfiles = null!;

    private readonly Dictionary<string, AIConfig> _aiConfig = [];
    private MatchParameters _matchParameters = new();

    /// <summary>The player whose bot moves next: always the opponent or, in a bot match, the player whose turn it is.</summary>
    private string? _botPlayerId;
    private bool _isPlaying;
    private BotTurn? _turn;

    public event Action<string?, string?>? OnBoostAboutToBeUsed;

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    internal bool IsThinking => _turn?.IsThinking == true;

    private bool IsBotMatch => _matchParameters.GameMode == GameModeType.Bot;

    private bool UseLegacyAI => Features.GetFeatureState("useLegacyAI");

    protected override async Task OnInitialize()
    {
        await VarnoloCoreService.Initialize();
        await InputController.Initialize();
        _botProfiles = new(BotProfileDataProvider);
    }

    public override void Dispose()
    {
        StopPlaying();
        base.Dispose();
    }

    public void StartMatch()
    {
        StopPlaying();
        if (!VarnoloCoreService.TryGetMatchParameters(out var parameters)) return;
        if (parameters.GameMode is not (GameModeType.PvE or GameModeType.Bot)) return;
        _matchParameters = parameters;
        _botPlayerId = parameters.OpponentId;
        _isPlaying = true;
        VarnoloCoreService.RegisterMoveListener(this);
        Hooks.OnUpdate += Update;
    }

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartRoundMoveData start:
                ConfigureRound(start.RoundIndex);
                break;
            case IPlayerToMove next:
                if (IsBotMatch) _botPlayerId = next.TurnPlayerId;
                BeginTurn(next.TurnPlayerId, processedMove);
                break;
            case BoostMoveData boost when IsBotMatch || boost.PlayerId == _matchParameters.PlayerId:
                DecreaseBaseDifficulty(boost.PlayerId);
                break;
            case KeepPlayingMoveData:
                DecreaseBaseDifficulty(_matchParameters.PlayerId, static config => config.KeepPlayingDifficultyDecrease);
                break;
            case VictoryMoveData or EndTurnMoveData or TimedOutMoveData or EndRoundMoveData:
                EndTurn();
                break;
            // Another listener may already have started the next match. In that case, its bot must stay.
            case EndMatchMoveData when VarnoloCoreService.LastGameMatchData.IsMatchCompleted():
                StopPlaying();
                break;
        }
    }

    public void DecreaseBaseDifficulty(string? playerId) => DecreaseBaseDifficulty(playerId, static config => config.BoostUsageDifficultyDecrease);

    /// <summary>Makes the bot that plays against this player weaker.</summary>
    private void DecreaseBaseDifficulty(string? playerId, Func<AIConfig, int> getDecrease)
    {
        var bot = _matchParameters.GetOtherPlayer(playerId);
        if (bot == null || !_aiConfig.TryGetValue(bot, out var config) || config.SkillFilter is not { } skill)
        {
            Log.Warning("[AIService] No LegacySkillFilterData found in current AI configuration");
            return;
        }
        var previousPercentile = skill.BaseDifficultyPercentile;
        skill.BaseDifficultyPercentile = Math.Max(0, previousPercentile - getDecrease(config));
        Log.Info($"[AIService] Base difficulty decreased from {previousPercentile} to {skill.BaseDifficultyPercentile}");
    }

    private void ConfigureRound(int round)
    {
        _aiConfig.Clear();
        if (IsBotMatch)
        {
            ConfigureBot(round, RoundModifierType.AIPlayerBot, _matchParameters.PlayerId);
            ConfigureBot(round, RoundModifierType.AIOpponentBot, _matchParameters.OpponentId);
        }
        else
        {
            ConfigureBot(round, RoundModifierType.AI, _matchParameters.OpponentId);
        }
    }

    /// <param name="modifierName">The round modifier that contains the bot's settings.</param>
    /// <param name="player">The player whom the bot plays for.</param>
    private void ConfigureBot(int round, string modifierName, string? player)
    {
        var match = VarnoloCoreService.LastGameMatchData;
        if (player == null
            || !MatchOperations.TryGetRoundModifier(modifierName, match, round, out var modifier)
            || modifier.ModifierConfig is not AIConfig config)
        {
            Log.Error($"[AIModule] AIConfig RoundModifier for {modifierName} not found.");
            return;
        }
        _aiConfig[player] = config;
        if (config.SkillFilter is { } skill) skill.ImprovedAIBoostFiltering = !UseLegacyAI;
    }

    private void BeginTurn(string? player, ProcessedMove shownMove)
    {
        EndTurn();
        if (player == null || player != _botPlayerId || !VarnoloCoreService.TryGetCurrentMatchData(out var match)) return;
        if (!_aiConfig.TryGetValue(player, out var config)) config = new();
        var position = new BotPosition(match, VarnoloCoreService.GetRules(), shownMove.ResultingBoardState, player);
        var search = new BotSearch(position, _botProfiles.Choose(config.BotProfile), config, GetLongestWait(config), UseLegacyAI);
        _turn = new(VarnoloCoreService, InputController, search, ChoosePace(shownMove), Announce);
    }

    /// <summary>Returns the longest time for a move that doesn't exceed the turn's time limit.</summary>
    private float GetLongestWait(AIConfig config)
    {
        var hasTimeLimit = VarnoloCoreService.TryGetMatchModifier<TimedModeModifier>(MatchModifierType.TimedMode, out _);
        if (IsBotMatch || !hasTimeLimit) return config.MaximumWaitSeconds;

        var secondsLeft = VarnoloCoreService.GetTurnTimerRemainingTime() - config.ThinkingBufferSeconds;
        return Math.Min(config.MaximumWaitSeconds, secondsLeft);
    }

    private BotPace ChoosePace(ProcessedMove shownMove)
    {
        if (IsBotMatch) return BotPace.Immediate;
        return shownMove.MoveType == MoveType.ExtraMove ? BotPace.Quick : BotPace.Thoughtful;
    }

    /// <summary>Announces a boost. Returns whether the bot should pause, so that the player can see it.</summary>
    private bool Announce(BoostMoveData boost)
    {
        OnBoostAboutToBeUsed?.Invoke(boost.BoostType, boost.PlayerId);
        return boost.PlayerId == _matchParameters.OpponentId;
    }

    private void Update(float seconds)
    {
        if (VarnoloCoreService.IsPaused || _turn == null) return;
        var isSubmitted = _turn.Update(seconds);
        if (isSubmitted) _turn = null;
    }

    private void EndTurn()
    {
        _turn?.Cancel();
        _turn = null;
    }

    private void StopPlaying()
    {
        EndTurn();
        if (!_isPlaying) return;
        _isPlaying = false;
        VarnoloCoreService.UnregisterMoveListener(this);
        Hooks.OnUpdate -= Update;
    }
}
