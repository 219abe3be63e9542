using System.Collections;
using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Config;
using Varnolo.Players.Looks;
using Varnolo.Players.Profiles;

namespace Varnolo.Avatars;

/// <summary>The avatars of the player and the opponent, each in a slot, and the backdrop behind them. Shows the slots that fit the phase of the match.</summary>
public sealed class PlayerAvatarSet : Stagelet
{
    public const string PlayerAvatarTrigger = "Player Avatar",
        OpponentAvatarTrigger = "Opponent Avatar",
        PlayerVictorTrigger = "Player Victor",
        OpponentVictorTrigger = "Opponent Victor",
        VersusViewTrigger = "Versus View",
        SwitchTrigger = "Switch";

    private static readonly string[] Triggers =
    [
        PlayerAvatarTrigger,
        OpponentAvatarTrigger,
        PlayerVictorTrigger,
        OpponentVictorTrigger,
        VersusViewTrigger,
        SwitchTrigger,
    ];

    private readonly Stagenode _activeBackdropParent = new("Backdrop"), _transitioningBackdropParent = new("Next backdrop");
    private readonly ClipPlayer _backdropTransition = new();
    private Stageroutine? _versusRoutine, _expectationRoutine;

    /// <summary>The visible backdrop, and the next one while it's fading in.</summary>
    private BackdropOnStage? _activeBackdrop, _nextBackdrop;

    /// <summary>The template of the backdrop that follows the next one, if any.</summary>
    private Backdrop? _queuedBackdrop;

    public PlayerAvatarSet()
    {
        PlayerAvatar = new(this);
        OpponentAvatar = new(this);
        PlayerHolder = new(this);
        VisibleSlots = [PlayerAvatar];
        Animator = new()
        {
            States = [.. Triggers.Select(static trigger => new AnimatorState(trigger, new Clip()))],
            Transitions = [.. Triggers.Select(static trigger => new AnimatorTransition(From: null, trigger, To: trigger))],
            StateChanged = OnPhaseChanged,
        };
    }

    public PlayerAvatar PlayerAvatar { get; }
    public PlayerAvatar OpponentAvatar { get; }

    /// <summary>Keeps the player's avatar while someone else is in their slot. This slot is never shown.</summary>
    public PlayerAvatar PlayerHolder { get; }

    /// <summary>Has a state for each phase of a match, named after its trigger. The states don't animate anything.</summary>
    public Animator Animator { get; }

    /// <summary>Used to look up other characters' avatars.</summary>
    public AssetRepository? Assets { get; set; }

    public Backdrop? ActiveBackdrop => _activeBackdrop?.Backdrop;

    internal Backdrop? ActiveBackdropTemplate => _activeBackdrop?.Template;

    /// <summary>The next backdrop while it's fading in, otherwise null.</summary>
    public Backdrop? TransitioningBackdrop => _nextBackdrop?.Backdrop;

    /// <summary>The background shown behind the avatars.</summary>
    public SceneChange Scene => TransitioningBackdrop is { } next
        ? new(AvatarScene.Find(ActiveBackdrop?.ID), AvatarScene.Find(next.ID), _backdropTransition.NormalizedTime)
        : new(AvatarScene.Find(ActiveBackdrop?.ID));

    /// <summary>How long a change of the backdrop takes, in seconds.</summary>
    public float TransitionTime { get; init; } = 2.5f;

    /// <summary>The delay before an expected opponent's avatar is built, in seconds. By then, the new screen should have finished its transition.</summary>
    public float TimeToExpect { get; init; } = .5f;

    /// <summary>One slot or, after a match, both: the winner's and then the loser's.</summary>
    internal PlayerAvatar[] VisibleSlots { get; private set; }

    public Stagenode Build() => new("Avatars")
    {
        this, Animator,
        new Stagenode("Player") { PlayerAvatar },
        new Stagenode("Opponent") { OpponentAvatar },
        new Stagenode("Holder") { PlayerHolder },
        _activeBackdropParent,
        new Stagenode("Backdrop in transition") { _backdropTransition, _transitioningBackdropParent },
    };

    public void Init(Stagemold defaultAvatar, Backdrop defaultBackdrop)
    {
        PlayerAvatar.Init(defaultAvatar);
        OpponentAvatar.Init(defaultAvatar);
        _activeBackdrop ??= Instantiate(defaultBackdrop, _activeBackdropParent);
    }

    /// <summary>
    /// Builds an opponent's avatar ahead of time. Building takes a third of a frame, and the frame in which the avatar appears already has enough to do.
    /// </summary>
    public void ExpectOpponent(Profile profile)
    {
        _expectationRoutine?.Stop();
        _expectationRoutine = StartRoutine(BuildAvatar());

        IEnumerator BuildAvatar()
        {
            yield return Wait.Seconds(TimeToExpect);
            OpponentAvatar.SetAvatar(profile);
        }
    }

    public void TransitionToOpponent(Profile profile)
    {
        _expectationRoutine?.Stop();
        if (OpponentAvatar.IsShowingOnly && OpponentAvatar.HasAvatar(profile)) return;
        OpponentAvatar.SetAvatar(profile);
        TransitionToOpponent();
    }

    public void TransitionToOpponent() => Show(OpponentAvatarTrigger, OpponentAvatar);

    public void TransitionToPlayer() => Show(PlayerAvatarTrigger, PlayerAvatar);

    /// <param name="seconds">The time until both avatars look at each other.</param>
    public void TransitionToOpponentVersus(Profile profile, float seconds)
    {
        _expectationRoutine?.Stop();
        Animator.ResetTrigger(PlayerAvatarTrigger);
        // The versus view shows only the opponent, so it needn't be opened if they are already alone on the screen.
        var isAlreadyShown = OpponentAvatar.IsShowingOnly && OpponentAvatar.HasAvatar(profile);
        if (isAlreadyShown) return;
        var isOtherOpponentVisible = OpponentAvatar.IsShowing && OpponentAvatar.HasAvatar() && !OpponentAvatar.HasAvatar(profile);
        if (isOtherOpponentVisible) RemoveOtherOpponent();
        TransitionToVersus(profile, seconds);
    }

    /// <summary>Makes room for a new opponent. The local player's avatar stays in its slot.</summary>
    private void RemoveOtherOpponent()
    {
        var player = PlayerAvatar.CurrentProfile;
        SwitchAvatars(OpponentAvatar, PlayerAvatar);
        if (player is not { IsLocalPlayer: true }) return;

        // Both are in the other's slot now. First, move the player from the opponent's slot to the holder.
        OpponentAvatar.StorePlayerAvatar();
        // Then bring them back to their own slot, where they replace the previous opponent.
        PlayerAvatar.SetAvatar(player);
    }

    /// <inheritdoc cref="TransitionToOpponentVersus"/>
    public void TransitionToVersus(Profile profile, float seconds)
    {
        OpponentAvatar.SetAvatar(profile);
        VisibleSlots = [OpponentAvatar];
        Animator.SetTrigger(VersusViewTrigger);
        _versusRoutine?.Stop();
        _versusRoutine = StartRoutine(WaitAndPlayVersusExpressions(seconds));
    }

    public void TransitionToPlayerVictor()
    {
        VisibleSlots = [PlayerAvatar, OpponentAvatar];
        Animator.SetTrigger(PlayerVictorTrigger);
    }

    public void TransitionToOpponentVictor()
    {
        VisibleSlots = [OpponentAvatar, PlayerAvatar];
        Animator.SetTrigger(OpponentVictorTrigger);
    }

    public void SwitchAvatars(PlayerAvatar a, PlayerAvatar b)
    {
        a.SwitchAvatarViewWith(b);
        Animator.SetTrigger(SwitchTrigger);
    }

    /// <summary>Changes the backdrop. Requests during a change wait until it's complete, and only the most recent one is kept.</summary>
    public void TransitionToBackdrop(Backdrop backdrop)
    {
        if (_nextBackdrop != null)
        {
            _queuedBackdrop = backdrop;
            return;
        }
        if (backdrop == _activeBackdrop?.Template) return;
        _nextBackdrop = Instantiate(backdrop, _transitioningBackdropParent);
        _backdropTransition.Play(new Clip { Duration = TransitionTime }, ended: _ => CompleteTransition());
    }

    private void Show(string trigger, PlayerAvatar slot)
    {
        // Cancel an earlier request that the animator hasn't handled yet.
        Animator.ResetTrigger(PlayerAvatarTrigger);
        Animator.ResetTrigger(OpponentAvatarTrigger);
        VisibleSlots = [slot];
        Animator.SetTrigger(trigger);
    }

    private void CompleteTransition()
    {
        if (IsDestroyed || _nextBackdrop is not { } next) return;
        _activeBackdrop?.Backdrop.Node.Destroy();
        next.Backdrop.Node.SetParent(_activeBackdropParent, keepWorldPlace: false);
        _activeBackdrop = next;
        _nextBackdrop = null;
        var queued = _queuedBackdrop;
        _queuedBackdrop = null;
        if (queued != null) TransitionToBackdrop(queued);
    }

    private static BackdropOnStage Instantiate(Backdrop template, Stagenode parent)
    {
        var backdrop = template.Mold.Instantiate(parent).Get<Backdrop>()!;
        return new BackdropOnStage(template, backdrop);
    }

    /// <summary>Lets the avatars cheer or be sad when the match has a winner.</summary>
    private void OnPhaseChanged(string? previousPhase, string phase)
    {
        var hasWinner = phase is PlayerVictorTrigger or OpponentVictorTrigger;
        if (previousPhase != null && hasWinner) PlayVictorExpressions(isPlayerWinner: phase == PlayerVictorTrigger);
    }

    private void PlayVictorExpressions(bool isPlayerWinner)
    {
        var (winner, loser) = isPlayerWinner ? (PlayerAvatar, OpponentAvatar) : (OpponentAvatar, PlayerAvatar);
        winner.Play(Expressions.Cheer);
        loser.Play(Expressions.Sad);
    }

    private IEnumerator WaitAndPlayVersusExpressions(float seconds)
    {
        for (var secondsLeft = seconds; secondsLeft > 0; secondsLeft -= Stage.Clock.Delta) yield return null;
        PlayerAvatar.Play(Expressions.VersusPlayer);
        OpponentAvatar.Play(Expressions.VersusOpponent);
    }

    /// <param name="Template">What the backdrop was created from. Other code identifies backdrops by their templates.</param>
    private sealed record BackdropOnStage(Backdrop Template, Backdrop Backdrop);
}
