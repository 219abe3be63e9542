using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Ai.Search;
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

    /// <summary>The pause before another move in the same turn.</summary>
    private const float NextMoveSeconds = .4f;

    /// <summary>How many points ahead the best move must be to count as an easy choice.</summary>
    private const float ClearLead = 6;

    private BotProfiles _botProfiles = null!;

    private readonly Dictionary<string, AIConfig> _aiConfig = [];
    private MatchParameters _matchParameters = new();
    private string? _currentPlayerId;
    private bool _isPlaying;
    private BotTurn? _turn;

    public event Action<string?, string?>? OnBoostAboutToBeUsed;

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    internal bool IsThinking => _turn?.IsThinking == true;

    private bool IsBotMatch => _matchParameters.GameMode == GameModeType.Bot;

    protected override async Task OnInitialize()
    {
        await VarnoloCoreService.Initialize();
        await InputController.Initialize();
        _botProfiles = new(BotProfileDataProvider);
    }

    public override void Dispose()
    {
        Leave();
        base.Dispose();
    }

    public void StartMatch()
    {
        Leave();
        if (!VarnoloCoreService.TryGetMatchParameters(out var parameters) || parameters.GameMode is not (GameModeType.PvE or GameModeType.Bot)) return;
        _matchParameters = parameters;
        _currentPlayerId = parameters.OpponentId;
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
            case StartTurnMoveData start:
                if (IsBotMatch) _currentPlayerId = start.TurnPlayerId;
                BeginTurn(start.TurnPlayerId, processedMove);
                break;
            case ContinueMoveData next:
                BeginTurn(next.TurnPlayerId, processedMove);
                break;
            case ExtraMoveData next:
                BeginTurn(next.TurnPlayerId, processedMove);
                break;
            case BoostMoveData boost when IsBotMatch || boost.PlayerId == _matchParameters.PlayerId:
                DecreaseBaseDifficulty(boost.PlayerId);
                break;
            case KeepPlayingMoveData answer:
                DecreaseBaseDifficulty(_matchParameters.PlayerId, static config => config.KeepPlayingDifficultyDecrease);
                if (answer.KeepPlaying && VarnoloCoreService.LastGameMatchData.TryGetLastTurn(out var turn) && turn.WasLastMoveBeforeEndAnExtraMove())
                    BeginTurn(answer.TurnPlayerId, processedMove);
                break;
            case VictoryMoveData or EndTurnMoveData or TimedOutMoveData or EndRoundMoveData:
                EndTurn();
                break;
            // Another listener may already have started the next match. In that case, its bot must stay.
            case EndMatchMoveData when VarnoloCoreService.LastGameMatchData.IsMatchCompleted():
                Leave();
                break;
        }
    }

    public void DecreaseBaseDifficulty(string? playerId) => DecreaseBaseDifficulty(playerId, static config => config.BoostUsageDifficultyDecrease);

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
        (string Name, string? Player)[] sides = IsBotMatch
            ? [(RoundModifierType.AIPlayerBot, _matchParameters.PlayerId), (RoundModifierType.AIOpponentBot, _matchParameters.OpponentId)]
            : [(RoundModifierType.AI, _matchParameters.OpponentId)];
        foreach (var (name, player) in sides)
        {
            if (player != null
                && MatchOperations.TryGetRoundModifier(name, VarnoloCoreService.LastGameMatchData, round, out var modifier)
                && modifier.ModifierConfig is AIConfig config)
            {
                _aiConfig[player] = config;
                if (config.SkillFilter is { } skill) skill.ImprovedAIBoostFiltering = !UseLegacyAI;
            }
            else Log.Error($"[AIModule] AIConfig RoundModifier for {name} not found.");
        }
    }

    private bool UseLegacyAI => Features.GetFeatureState("useLegacyAI");

    private void BeginTurn(string? player, ProcessedMove shownMove)
    {
        EndTurn();
        if (player == null || player != _currentPlayerId || !VarnoloCoreService.TryGetCurrentMatchData(out var match)) return;
        if (!_aiConfig.TryGetValue(player, out var config)) config = new();

        var profile = _botProfiles.Choose(config.BotProfile);
        var ranker = new MoveRanker(match, VarnoloCoreService.GetRules(), profile.Heuristics, player, UseLegacyAI)
        {
            MaxDepth = config.SearchDepthOverride ?? profile.SearchDepth,
            StandardMoveCullWeight = profile.StandardMoveCullWeight,
            Strategy = MinimaxEvaluationStrategy.HybridBatchedPruning,
        };
        var maxWaitSeconds = GetLongestWait(config);
        var calculation = new AICalculationManager(TimeSpan.FromSeconds(maxWaitSeconds));
        var board = shownMove.ResultingBoardState;
        var findBoost = PrepareBoost(match, board, player, profile, config);
        Move? boost = null;
        var search = Task.Run(() =>
        {
            boost = findBoost();
            return ranker.RankMoves(board, calculation, includeBoostMoves: false);
        });
        var isExtraMove = shownMove.MoveType == MoveType.ExtraMove;
        _turn = new(VarnoloCoreService, InputController, player, calculation, search,
            moves => IsBotMatch ? 0 : Math.Min(maxWaitSeconds, isExtraMove ? NextMoveSeconds : PlanPause(moves, config)),
            moves => boost ?? FilteredMoveSelector.SelectMove(
                new(moves, match.MatchParameters, player, board) { IsOpening = IsOpening(match, player) }, config.MoveFilterConfigs), Announce);
    }

    /// <summary>Returns a function that chooses a boost. The position is read immediately, so that the match can go on during the search.</summary>
    private Func<Move?> PrepareBoost(MatchData match, BoardStateData board, string player, BotProfile profile, AIConfig config)
    {
        var parameters = match.MatchParameters;
        if (!CountedRules.TryCreate(match, [.. VarnoloCoreService.GetRules()], board, player, default, out var rules) || rules.OwnBoosts is not { Count: > 0 })
            return static () => null;
        var counted = CountedBoard.Of(board);
        var minGain = config.SkillFilter?.MinBoostGain ?? 0;
        return () => new BoostTactics().TryChoose(rules, counted, profile.Heuristics.BoostWeight, minGain, out var boosted)
            ? new(MoveType.Boost, BoostMoves.Create(UsableBoost.NameOf(boosted.Boost)!, player, boosted.Slot, parameters)!)
            : null;
    }

    private static bool IsOpening(MatchData match, string player) => match.TryGetLastRound(out var round)
        && round.Turns.SelectMany(static turn => turn.Moves)
            .Count(move => move.MovePlayed.MoveData is SowMoveData sow && sow.PlayerId == player) < LegacySkillFilterData.OpeningMoves;

    /// <summary>The longest wait that still leaves time to move in this turn.</summary>
    private float GetLongestWait(AIConfig config) => IsBotMatch
            || !VarnoloCoreService.TryGetMatchModifier<TimedModeModifier>(MatchModifierType.TimedMode, out _)
        ? config.MaximumWaitSeconds
        : Math.Min(config.MaximumWaitSeconds, VarnoloCoreService.GetTurnTimerRemainingTime() - config.ThinkingBufferSeconds);

    /// <summary>Returns how long the bot should seem to think: the closer the two best moves are, the longer.</summary>
    private static float PlanPause(IReadOnlyList<RankedMove> moves, AIConfig config)
    {
        var ease = moves.Count < 2 ? 1 : Math.Clamp((moves[0].HeuristicScore - moves[1].HeuristicScore) / ClearLead, 0, 1);
        return config.MinimumWaitSeconds
            + Math.Max(0, config.MaximumWaitSeconds - config.MinimumWaitSeconds) * (1 - ease) * (float)(.5 + .5 * ThreadSafeRandom.NextDouble());
    }

    private bool Announce(BoostMoveData boost)
    {
        OnBoostAboutToBeUsed?.Invoke(boost.BoostType, boost.PlayerId);
        return boost.PlayerId == _matchParameters.OpponentId;
    }

    private void Update(float seconds)
    {
        if (!VarnoloCoreService.IsPaused && _turn?.Update(seconds) == true) _turn = null;
    }

    private void EndTurn()
    {
        _turn?.Cancel();
        _turn = null;
    }

    private void Leave()
    {
        EndTurn();
        if (!_isPlaying) return;
        _isPlaying = false;
        VarnoloCoreService.UnregisterMoveListener(this);
        Hooks.OnUpdate -= Update;
    }
}
