using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Looks;
using Varnolo.Players.Profiles;

namespace Varnolo.Avatars;

/// <summary>Controls which avatars are shown, and how they act in each phase of a match.</summary>
public interface IAvatarService : IService
{
    /// <summary>Null until the avatars' scene has loaded.</summary>
    PlayerAvatarSet? PlayerAvatarSet { get; }

    /// <summary>Prepares an opponent's avatar while the player is deciding whether to play against them.</summary>
    void ExpectOpponent(Profile profile);
    void TransitionToOpponent(Profile profile);

    /// <param name="duration">The number of seconds until both avatars look at each other.</param>
    void TransitionToOpponentVersus(Profile profile, float duration);

    /// <summary>Returns how many seconds it takes until the opponent's avatar is visible.</summary>
    float GetSetupTime(Profile profile);
    void TransitionToPlayer();
    void TransitionToPlayerVictor();
    void TransitionToOpponentVictor();
    void TransitionToBackdrop(Backdrop backdrop);
    void RegisterAvatarComponents(PlayerAvatarSet playerAvatarSet, Stagemold defaultAvatar, Backdrop defaultBackdrop);

    /// <summary>Shows or hides the player's avatar.</summary>
    void SetPlayerActive(bool isActive);
}

/// <inheritdoc cref="IAvatarService"/>
internal sealed partial class AvatarService() : BaseService(autoInitialize: true), IAvatarService
{
    private const float SetupTime = 1.5f;

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> AssetLoader { get; }

    public Stagemold? DefaultAvatar { get; private set; }
    public Backdrop? DefaultBackdrop { get; private set; }

    public PlayerAvatarSet? PlayerAvatarSet { get; private set; }

    private PlayerAvatarSet Slots => PlayerAvatarSet ?? throw new InvalidOperationException("[AvatarService] The avatar scene has not been loaded yet");

    protected override Task OnInitialize() => Task.CompletedTask;

    public void RegisterAvatarComponents(PlayerAvatarSet playerAvatarSet, Stagemold defaultAvatar, Backdrop defaultBackdrop)
    {
        PlayerAvatarSet = playerAvatarSet;
        DefaultAvatar = defaultAvatar;
        DefaultBackdrop = defaultBackdrop;
        playerAvatarSet.Assets = AssetLoader.Resource;
    }

    public void ExpectOpponent(Profile profile) => PlayerAvatarSet?.ExpectOpponent(profile);

    public void TransitionToOpponent(Profile profile)
    {
        TransitionToBackdropOf(profile);
        Slots.TransitionToOpponent(profile);
    }

    public void TransitionToOpponentVersus(Profile profile, float duration) => Slots.TransitionToOpponentVersus(profile, duration);

    public float GetSetupTime(Profile profile) => Slots.OpponentAvatar.HasAvatar(profile) ? 0 : SetupTime;

    public void TransitionToPlayer()
    {
        Slots.PlayerAvatar.SetAvatar(CharacterManager.Player);
        TransitionToBackdropOf(CharacterManager.Player);
        Slots.TransitionToPlayer();
    }

    public void TransitionToPlayerVictor() => Slots.TransitionToPlayerVictor();

    public void TransitionToOpponentVictor() => Slots.TransitionToOpponentVictor();

    public void TransitionToBackdrop(Backdrop backdrop) => Slots.TransitionToBackdrop(backdrop);

    public void SetPlayerActive(bool isActive)
    {
        // Right after the start, the player's avatar may not exist yet.
        if (!Slots.PlayerAvatar.HasAvatar()) Slots.PlayerAvatar.SetAvatar(CharacterManager.Player);
        Slots.PlayerAvatar.AvatarControl!.Node.Active = isActive;
    }

    private void TransitionToBackdropOf(Profile profile)
    {
        if (AssetLoader.Resource is { } assets && profile.GetAvatarView().FindBackdrop(assets) is { } backdrop) TransitionToBackdrop(backdrop);
    }
}

/// <summary>Registers the avatars' scene with the service.</summary>
public sealed partial class AvatarLoader : StageletServiceReceiver
{
    private readonly PlayerAvatarSet _playerAvatarSet = new();
    private readonly Backdrop _defaultBackdrop = Backdrop.All[0];

    [Injected] private partial IAvatarService AvatarService { get; }

    public static IEnumerable<Stagenode> BuildScene()
    {
        var loader = new AvatarLoader();
        yield return new("Avatar scene") { loader, loader._playerAvatarSet.Build() };
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) =>
        AvatarService.RegisterAvatarComponents(_playerAvatarSet, AvatarRig.Mold, _defaultBackdrop);

    protected override void Start()
    {
        // All avatars use this drawing order.
        AvatarSpaces.Order.Initialize();
        _playerAvatarSet.Init(AvatarRig.Mold, _defaultBackdrop);
    }
}
