using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Plays an avatar's expressions. After each one, it returns to the default expression.</summary>
public sealed class ExpressionManager(ExpressionSet expressionSet) : RigStagelet
{
    public const string DefaultExpressionType = "Default";

    private const float IdleSeconds = 10;

    private AvatarControl? _avatarControl;
    private ClipPlayer? _player;

    public ExpressionSet ExpressionSet { get; } = expressionSet;
    public Expression? DefaultExpression { get; private set; }

    /// <summary>The expression that's currently playing.</summary>
    public Expression? CurrentExpression { get; private set; }

    /// <summary>Whether an expression other than the default one is playing.</summary>
    public bool IsBusy => CurrentExpression != null && CurrentExpression != DefaultExpression;

    /// <summary>Whether the default expression is paused with open eyes, because the player seems to be away.</summary>
    public bool IsResting { get; private set; }

    public void Play(string type, bool overrideAnimation = false) =>
        Play(GetExpression(type) ?? throw new InvalidOperationException($"[ExpressionManager] Unknown expression '{type}'"), overrideAnimation);

    /// <param name="overrideAnimation">Whether to start the animation again if the avatar is already playing this expression.</param>
    public void Play(Expression expression, bool overrideAnimation)
    {
        // Objects such as steam appear each time, even if the face just goes on.
        foreach (var template in expression.ExpressionComponents) ShowObject(template, expression);
        var isAlreadyPlaying = expression == CurrentExpression && _player is { IsPlaying: true };
        if (!isAlreadyPlaying || overrideAnimation) FadeTo(expression, expression.FadeInTime);
    }

    private void ShowObject(ExpressionComponent template, Expression expression)
    {
        var component = AvatarPiece.Instantiate(template, Node, keepWorldPlace: false);
        component.ShowExpression(expression);
        _avatarControl?.DrawList.AddTemporary(component.Node);
    }

    /// <summary>
    /// Changes the face that the avatar makes between expressions. If an expression is playing, it ends first. The change lasts until the avatar is disabled.
    /// </summary>
    public void ChangeDefaultTo(string type)
    {
        var isShowingOldDefault = !IsBusy;
        DefaultExpression = GetExpression(type);
        if (!isShowingOldDefault || DefaultExpression == null || DefaultExpression == CurrentExpression) return;
        FadeTo(DefaultExpression, DefaultExpression.FadeInTime);
    }

    /// <summary>Lets all blenders move their nodes again in the next two frames, so that new pieces take on the avatar's pose.</summary>
    public void InitializeBlenderSets()
    {
        // In the first frame, a blender may copy the ratio of another one before that has changed. In the second frame, all ratios are right.
        const int frames = 2;
        var avatar = _avatarControl?.Node ?? Node;
        foreach (var set in avatar.AllBelow<BlenderSet>()) set.UpdateSteps = frames;
    }

    protected override void OnCreated() => _avatarControl = Node.GetAbove<AvatarControl>();

    protected override void OnEnable()
    {
        if (_player == null)
        {
            _player = _avatarControl!.Node.Get<ClipPlayer>() ?? _avatarControl.Node.Add<ClipPlayer>();
            InitializeBlenderSets();
        }
        DefaultExpression = ExpressionSet.GetExpression(DefaultExpressionType);
        if (DefaultExpression != null) FadeTo(DefaultExpression, seconds: 0);
    }

    // Pause the animation if the player hasn't touched anything for a while. Let a fade end first, or the avatar would keep its previous face.
    protected override void Update()
    {
        var isPlayerAway = Stage.Clock.UnscaledTime - Stage.Input.Pointer.PressTime > IdleSeconds;
        if (isPlayerAway && _player is not { IsFading: true }) Rest();
        else Resume();
    }

    private void Rest()
    {
        if (IsResting || IsBusy || _player == null) return;
        IsResting = true;
        // The eyes are open at the beginning of the clip.
        _player.NormalizedTime = 0;
        _player.Speed = 0;
    }

    private void Resume()
    {
        if (!IsResting || _player == null) return;
        IsResting = false;
        _player.Speed = 1;
    }

    private void FadeTo(Expression expression, float seconds)
    {
        Resume();
        CurrentExpression = expression;
        if (expression.AnimationClip == null) return;
        _player?.Play(expression.AnimationClip, fade: seconds, ended: hasCompleted =>
        {
            if (hasCompleted) ReturnToDefault();
        });
    }

    private void ReturnToDefault()
    {
        if (DefaultExpression != null && !IsDestroyed) FadeTo(DefaultExpression, DefaultExpression.FadeInTime);
    }

    private Expression? GetExpression(string type)
    {
        // The avatar's own expressions come first, so they're used if a provider on the avatar has the same priority.
        IEnumerable<ExpressionProvider> providers = [ExpressionSet, .. _avatarControl?.Node.AllBelow<ExpressionProvider>() ?? []];
        return providers.Where(provider => provider.HasExpression(type)).MaxBy(static provider => provider.Priority)?.GetExpression(type);
    }
}
