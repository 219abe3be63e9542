using System.Collections;
using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Config;
using Varnolo.Players.Looks;
using Varnolo.Players.Profiles;

namespace Varnolo.Avatars;

/// <summary>
/// The slots of the player and the opponent, and a holder that keeps the player's avatar while someone else is in their
/// slot. Triggers tell the avatars which phase of the match it is.
/// </summary>
public sealed class PlayerAvatarSet : Stagelet
{
    public const string PlayerAvatarTrigger = "Player Avatar",
        OpponentAvatarTrigger = "Opponent Avatar",
        PlayerVictorTrigger = "Player Victor",
        OpponentVictorTrigger = "Opponent Victor",
        VersusViewTrigger = "Versus View",
        SwitchTrigger = "Switch";

    public const string VersusPlayerExpression = Expressions.VersusPlayer, VersusOpponnentExpression = Expressions.VersusOpponent;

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
    private PlayerAvatar[] _visibleSlots = [];
    private Stageroutine? _versusRoutine, _expectationRoutine;
    private Backdrop? _queuedBackdrop, _nextBackdropTemplate;

    public PlayerAvatarSet()
    {
        PlayerAvatar = new(this);
        OpponentAvatar = new(this);
        PlayerHolder = new(this);
        _visibleSlots = [PlayerAvatar];
        Animator = new()
        {
            States = [.. Triggers.Select(static trigger => new AnimatorState(trigger, new()))],
            Transitions = [.. Triggers.Select(static trigger => new AnimatorTransition(null, trigger, trigger))],
            StateChanged = (previousState, state) => { if (previousState != null) PlayVictorExpressions(state); },
        };
    }

    public PlayerAvatar PlayerAvatar { get; }
    public PlayerAvatar OpponentAvatar { get; }

    /// <summary>Keeps the player's avatar while someone else is in their slot. This slot is never shown.</summary>
    public PlayerAvatar PlayerHolder { get; }

    /// <summary>Has a state for each trigger. The states have no clips: they only start the avatars' expressions.</summary>
    public Animator Animator { get; }

    /// <summary>Used to look up other characters' avatars.</summary>
    public AssetRepository? Assets { get; set; }

    /// <summary>The template that <see cref="ActiveBackdrop"/> was created from.</summary>
    public Backdrop? ActiveBackdropStagemold { get; private set; }
    public Backdrop? ActiveBackdrop { get; private set; }

    /// <summary>The next backdrop while it's fading in, otherwise null.</summary>
    public Backdrop? TransitioningBackdrop { get; private set; }

    /// <summary>The background shown behind the avatars.</summary>
    public SceneChange Scene => TransitioningBackdrop is { } next
        ? new(AvatarScene.Find(ActiveBackdrop?.ID), AvatarScene.Find(next.ID), _backdropTransition.NormalizedTime)
        : new(AvatarScene.Find(ActiveBackdrop?.ID));

    /// <summary>How long a change of the backdrop takes, in seconds.</summary>
    public float TransitionTime { get; init; } = 2.5f;

    /// <summary>The delay before an expected opponent's avatar is built, in seconds. By then, the new screen should have finished its transition.</summary>
    public float TimeToExpect { get; init; } = .5f;

    /// <summary>The visible slot. If both are visible after a match, the winner's.</summary>
    public PlayerAvatar? ShowingMainPlayerAvatar => _visibleSlots.FirstOrDefault();

    /// <summary>The visible slot, or null if both are visible.</summary>
    public PlayerAvatar? ShowingOnePlayerAvatar => _visibleSlots is [var only] ? only : null;

    /// <summary>The slot that isn't visible, or null if both are.</summary>
    public PlayerAvatar? HiddenPlayerAvatar => Array.Find([PlayerAvatar, OpponentAvatar], slot => !_visibleSlots.Contains(slot));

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
        if (ActiveBackdrop == null) SetActiveBackdrop(defaultBackdrop, Instantiate(defaultBackdrop, _activeBackdropParent));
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
        if (OpponentAvatar.IsShowingOnly && OpponentAvatar.HasAvatar(profile)) return;
        var player = PlayerAvatar.CurrentProfile;
        if (OpponentAvatar.IsShowing && OpponentAvatar.HasAvatar() && !OpponentAvatar.HasAvatar(profile))
        {
            SwitchAvatars(OpponentAvatar, PlayerAvatar);
            // The swap has also moved the player's avatar to the opponent's slot, and the previous opponent to the player's slot.
            // Bring the player back by way of the holder, because that's where SetAvatar looks for an avatar that already exists.
            if (player is { IsLocalPlayer: true })
            {
                OpponentAvatar.StorePlayerAvatar();
                PlayerAvatar.SetAvatar(player);
            }
        }
        TransitionToVersus(profile, seconds);
    }

    /// <inheritdoc cref="TransitionToOpponentVersus"/>
    public void TransitionToVersus(Profile profile, float seconds)
    {
        OpponentAvatar.SetAvatar(profile);
        _visibleSlots = [OpponentAvatar];
        Animator.SetTrigger(VersusViewTrigger);
        _versusRoutine?.Stop();
        _versusRoutine = StartRoutine(WaitAndPlayVersusExpressions(seconds));
    }

    public void TransitionToPlayerVictor()
    {
        _visibleSlots = [PlayerAvatar, OpponentAvatar];
        Animator.SetTrigger(PlayerVictorTrigger);
    }

    public void TransitionToOpponentVictor()
    {
        _visibleSlots = [OpponentAvatar, PlayerAvatar];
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
        if (TransitioningBackdrop != null)
        {
            _queuedBackdrop = backdrop;
            return;
        }
        if (backdrop == ActiveBackdropStagemold) return;
        _nextBackdropTemplate = backdrop;
        TransitioningBackdrop = Instantiate(backdrop, _transitioningBackdropParent);
        _backdropTransition.Play(new Clip { Duration = TransitionTime }, ended: _ => CompleteTransition());
    }

    private void Show(string trigger, PlayerAvatar slot)
    {
        Animator.ResetTrigger(PlayerAvatarTrigger);
        Animator.ResetTrigger(OpponentAvatarTrigger);
        _visibleSlots = [slot];
        Animator.SetTrigger(trigger);
    }

    private void CompleteTransition()
    {
        if (IsDestroyed || TransitioningBackdrop is not { } next || _nextBackdropTemplate is not { } template) return;
        ActiveBackdrop?.Node.Destroy();
        next.Node.SetParent(_activeBackdropParent, keepWorldPlace: false);
        SetActiveBackdrop(template, next);
        TransitioningBackdrop = null;
        _nextBackdropTemplate = null;
        var queued = _queuedBackdrop;
        _queuedBackdrop = null;
        if (queued != null) TransitionToBackdrop(queued);
    }

    private void SetActiveBackdrop(Backdrop template, Backdrop backdrop)
    {
        ActiveBackdropStagemold = template;
        ActiveBackdrop = backdrop;
    }

    private static Backdrop Instantiate(Backdrop template, Stagenode parent) => template.Mold.Instantiate(parent).Get<Backdrop>()!;

    private void PlayVictorExpressions(string state)
    {
        if (state is not (PlayerVictorTrigger or OpponentVictorTrigger)) return;
        var (winner, loser) = state == PlayerVictorTrigger ? (PlayerAvatar, OpponentAvatar) : (OpponentAvatar, PlayerAvatar);
        winner.Play(Expressions.Cheer);
        loser.Play(Expressions.Sad);
    }

    private IEnumerator WaitAndPlayVersusExpressions(float seconds)
    {
        for (var secondsLeft = seconds; secondsLeft > 0; secondsLeft -= Stage.Clock.Delta) yield return null;
        PlayerAvatar.Play(VersusPlayerExpression);
        OpponentAvatar.Play(VersusOpponnentExpression);
    }
}
