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

    private readonly AvatarBackdrop _backdrop = new();
    private Stageroutine? _versusRoutine, _expectationRoutine;

    public PlayerAvatarSet()
    {
        PlayerAvatar = new(this);
        OpponentAvatar = new(this);
        PlayerHolder = new(this);
        VisibleSlots = [PlayerAvatar];
    }

    public PlayerAvatar PlayerAvatar { get; }
    public PlayerAvatar OpponentAvatar { get; }

    /// <summary>Keeps the player's avatar while someone else is in their slot. This slot is never shown.</summary>
    public PlayerAvatar PlayerHolder { get; }

    /// <summary>One slot or, after a match, both: the winner's and then the loser's.</summary>
    internal PlayerAvatar[] VisibleSlots { get; private set; }

    /// <summary>Animates the slots, if the scene has such an animation. It gets a trigger whenever other slots are shown.</summary>
    public Animator? Animator { get; init; }

    /// <summary>Used to look up other characters' avatars.</summary>
    public AssetRepository? Assets { get; set; }

    /// <summary>The visible backdrop. This is the shared template, which isn't on a node.</summary>
    public Backdrop? ActiveBackdrop => _backdrop.Current;

    /// <summary>The next backdrop while it's fading in, otherwise null. Also a template without a node.</summary>
    public Backdrop? TransitioningBackdrop => _backdrop.Next;

    /// <summary>The background shown behind the avatars.</summary>
    public SceneChange Scene => _backdrop.Scene;

    /// <summary>How long a change of the backdrop takes, in seconds.</summary>
    public float TransitionTime { get; init; } = 2.5f;

    /// <summary>The delay before an expected opponent's avatar is built, in seconds. By then, the new screen should have finished its transition.</summary>
    public float TimeToExpect { get; init; } = .5f;

    public Stagenode Build()
    {
        var node = new Stagenode("Avatars")
        {
            this,
            new Stagenode("Player") { PlayerAvatar },
            new Stagenode("Opponent") { OpponentAvatar },
            new Stagenode("Holder") { PlayerHolder },
            _backdrop.Build(),
        };
        if (Animator != null) node.Add(Animator);
        return node;
    }

    public void Init(Stagemold defaultAvatar, Backdrop defaultBackdrop)
    {
        PlayerAvatar.Init(defaultAvatar);
        OpponentAvatar.Init(defaultAvatar);
        _backdrop.Current ??= defaultBackdrop;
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

    public void TransitionToPlayer() => ShowOnly(PlayerAvatarTrigger, PlayerAvatar);

    public void TransitionToOpponent() => ShowOnly(OpponentAvatarTrigger, OpponentAvatar);

    public void TransitionToOpponent(Profile profile)
    {
        _expectationRoutine?.Stop();
        if (IsAlone(profile)) return;
        OpponentAvatar.SetAvatar(profile);
        TransitionToOpponent();
    }

    /// <summary>Shows the opponent before a match. Does nothing if they are already alone on the screen.</summary>
    /// <param name="seconds">The time until both avatars look at each other.</param>
    public void TransitionToOpponentVersus(Profile profile, float seconds)
    {
        _expectationRoutine?.Stop();
        Animator?.ResetTrigger(PlayerAvatarTrigger);
        if (IsAlone(profile)) return;
        // The previous opponent moves to the other slot, unless the player is in it.
        var isOtherOpponentVisible = OpponentAvatar.IsShowing && OpponentAvatar.HasAvatar() && !OpponentAvatar.HasAvatar(profile);
        var isPlayerInOtherSlot = PlayerAvatar.CurrentProfile is { IsLocalPlayer: true };
        if (isOtherOpponentVisible && !isPlayerInOtherSlot) SwitchAvatars(OpponentAvatar, PlayerAvatar);
        TransitionToVersus(profile, seconds);
    }

    /// <summary>Shows the opponent before a match, even if they are already on the screen.</summary>
    /// <param name="seconds">The time until both avatars look at each other.</param>
    public void TransitionToVersus(Profile profile, float seconds)
    {
        OpponentAvatar.SetAvatar(profile);
        Show(VersusViewTrigger, OpponentAvatar);
        _versusRoutine?.Stop();
        _versusRoutine = StartRoutine(WaitAndPlayVersusExpressions(seconds));
    }

    public void TransitionToPlayerVictor() => ShowResult(PlayerVictorTrigger, winner: PlayerAvatar, loser: OpponentAvatar);

    public void TransitionToOpponentVictor() => ShowResult(OpponentVictorTrigger, winner: OpponentAvatar, loser: PlayerAvatar);

    public void SwitchAvatars(PlayerAvatar a, PlayerAvatar b)
    {
        a.SwitchAvatarViewWith(b);
        Animator?.SetTrigger(SwitchTrigger);
    }

    /// <summary>Changes the backdrop. Requests during a change wait until it's complete, and only the most recent one is kept.</summary>
    public void TransitionToBackdrop(Backdrop backdrop) => _backdrop.ChangeTo(backdrop, TransitionTime);

    /// <summary>Whether this opponent's avatar is the only visible one.</summary>
    private bool IsAlone(Profile opponent) => OpponentAvatar.IsShowingOnly && OpponentAvatar.HasAvatar(opponent);

    private void ShowOnly(string trigger, PlayerAvatar slot)
    {
        // Cancel an earlier request that the animator hasn't handled yet.
        Animator?.ResetTrigger(PlayerAvatarTrigger);
        Animator?.ResetTrigger(OpponentAvatarTrigger);
        Show(trigger, slot);
    }

    private void ShowResult(string trigger, PlayerAvatar winner, PlayerAvatar loser)
    {
        Show(trigger, winner, loser);
        winner.Play(Expressions.Cheer);
        loser.Play(Expressions.Sad);
    }

    private void Show(string trigger, params PlayerAvatar[] slots)
    {
        VisibleSlots = slots;
        Animator?.SetTrigger(trigger);
    }

    private IEnumerator WaitAndPlayVersusExpressions(float seconds)
    {
        for (var secondsLeft = seconds; secondsLeft > 0; secondsLeft -= Stage.Clock.Delta) yield return null;
        PlayerAvatar.Play(Expressions.VersusPlayer);
        OpponentAvatar.Play(Expressions.VersusOpponent);
    }
}
