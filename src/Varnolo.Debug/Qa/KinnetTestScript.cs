/*
 * Sends sample requests to the community when a tester asks for them, and logs the responses.
 * Start runs Listen, which waits for a community, registers this component for its events and has
 * UpdatePlayer load the player as soon as the community is live. OnHouseRetrieved and Create set
 * the tester's own house and member, which the update requests then change and send. The request
 * methods don't check this state, so the player must be loaded before Create, and the own house
 * and member must exist before the methods that use them.
 */
using System.Collections;
using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Match.Online;
using Varnolo.Online.Kinnet;
using static Varnolo.Online.Kinnet.Community;
using static Varnolo.Online.Kinnet.HouseFinder;

namespace Varnolo.Debug.Qa;

/// <summary>
/// Tests the community manually. Each method makes a request with sample data, and all responses are logged. The tester creates a house of their own (an
/// <see cref="InternalCoffer"/>), and can join another one. The log calls a house "haus".
/// </summary>
internal sealed class KinnetTestScript : Stagelet, ITestComponent,
    InitializedListener,
    SelfListener<ExtendedOnlinePlayer>,
    HouseCreateListener<InternalCoffer>,
    HouseFindListener<Coffer>,
    HouseJoinedListener<InternalCoffer>,
    HouseLeaveListener<InternalCoffer>,
    HouseRetrievedListener<InternalCoffer>,
    HousesRetrievedListener<InternalCoffer>,
    HouseUpdateListener<InternalCoffer>,
    HouseUserUpdateListener<CofferPlayer, InternalCoffer>,
    RuleListener<InternalCoffer, InternalCoffer.AnnounceWinner>
{
    /// <summary>The ID of another player's house.</summary>
    private const string OtherHouseId = "b234nb25mn2";
    private const int UserLimit = 3, Attempts = 3;

    private ExtendedOnlinePlayer? _player;
    private InternalCoffer? _ownHouse;
    private CofferPlayer? _ownMember;
    private Community? _community;

    /// <summary>
    /// Found on first use and then kept, unless one was supplied at creation. Without a supplied
    /// one, it can't be read until SocialManager.Instance exists, which is what Listen waits for.
    /// </summary>
    public Community Community { get => _community ??= SocialManager.Instance!.Community; init => _community = value; }

    /// <summary>
    /// ProbexMethod casts each delegate's target to Stagelet to learn the component, so the entries
    /// have to be instance methods of a component. A lambda that captures a local variable would
    /// fail that cast.
    /// </summary>
    public IEnumerable<ProbexMethod> Methods =>
    [
        new("Create", Create),
        new("Join", Join),
        new("Leave", Leave),
        new("UpdateHouse", UpdateHouse),
        new("UpdateHouseUser", UpdateHouseUser),
        new("FindHouse", FindHouse),
        new("TestGet", TestGet),
        new("RetrieveHouses", RetrieveHouses),
    ];

    public void Create()
    {
        _ownHouse = House.Prepare<InternalCoffer>("testHaus", UserLimit);
        _ownHouse.theme = "Nuts";
        var publicPart = _ownHouse.External!;
        publicPart.name = "Haus of Test";
        _ownMember = Community.PrepareAndAddHouseUserData<CofferPlayer>(_ownHouse, _player!);
        _ownMember.name = "Ada";
        // AnnounceWinner compares this with the house's targetLevel, which is not set here. With a
        // target of 0, the 2 levels would already win; with a target of 4, UpdateHouseUser would
        // have to run twice.
        _ownMember.levelsBeaten = 2;
        _ownMember.rank = 322;
        Community.CreateHouse(_ownHouse);
    }

    /// <summary>
    /// Sends the member of the tester's own house, so Create must have run or an own house must
    /// have been received.
    /// </summary>
    public void Join() => Community.JoinHouse<InternalCoffer>(OtherHouseId, _ownMember!);

    public void Leave()
    {
        // The house is only prepared locally with the other house's ID, so leaving doesn't depend
        // on having retrieved it.
        var otherHouse = House.Prepare<InternalCoffer>(OtherHouseId, UserLimit);
        Community.LeaveHouse(otherHouse);
    }

    public void UpdateHouse()
    {
        // Throws if there is no own house yet. When called from the list, MethodList.Call catches
        // and logs that.
        _ownHouse!.theme = "Descargot";
        Community.UpdateHouse(_ownHouse);
    }

    public void UpdateHouseUser()
    {
        _ownMember!.name = "Bo";
        // Grows with each call, for example from 2 to 3, so repeated calls can bring the member to
        // the target level.
        _ownMember.levelsBeaten++;
        Community.UpdateHouseUser(_ownMember, _ownHouse);
    }

    public void FindHouse()
    {
        // A separate member is built for the search, so the name doesn't change _ownMember.
        // Building it still needs the own house and the player.
        var member = House.UserData.Build<CofferPlayer>(_ownHouse!, _player!);
        member.name = "Cy";
        Community.HouseFinder.FindAndJoinHouse<InternalCoffer, Coffer>(Options.AnyHouse.Instance, member, Attempts);
    }

    public void RetrieveHouses() => Community.RetrieveHouses<InternalCoffer>(["house1", "house2"]);

    /// <summary>Only tests the log: writes an error with the current stack trace, and makes no request.</summary>
    public void TestGet() =>
        Log.Exception(new StacktraceException("Test", Environment.StackTrace), "[KinnetTestScript] Test error with its own stack trace");

    protected override void Start() => StartRoutine(Listen());

    /// <summary>
    /// Covers a community that becomes live after Listen has registered; Listen itself handles one
    /// that is live already.
    /// </summary>
    void InitializedListener.OnInitialized() => UpdatePlayer();

    void SelfListener<ExtendedOnlinePlayer>.OnSelfUpdated(ExtendedOnlinePlayer user)
    {
        Log.Info($"[KinnetTestScript] User: {user.External.name}");
        Community.RetrieveHousesOf<InternalCoffer>(user);
    }

    void HouseRetrievedListener<InternalCoffer>.OnHouseRetrieved(InternalCoffer house)
    {
        // The other player's house must not replace the tester's own, or the update requests would
        // go to it. A house with any other ID does replace it, so after several the last one
        // received counts.
        if (house.Id != OtherHouseId)
        {
            _ownHouse = house;
            _ownMember = house.GetPlayer(_player?.Id);
        }
        Log.Info($"Received haus {house.Id} {house.Users.Count}");
    }

    // The other responses are only logged.

    void HouseCreateListener<InternalCoffer>.OnHouseCreate(InternalCoffer house) => Log.Info($"Built haus {house.Id}");

    void HouseFindListener<Coffer>.OnHouseFind(Coffer house) => Log.Info($"Found haus {house.name}");

    void HouseJoinedListener<InternalCoffer>.OnHouseJoined(InternalCoffer house) => Log.Info($"Joined haus {house.Id}");

    void HouseLeaveListener<InternalCoffer>.OnHouseLeave(InternalCoffer house) => Log.Info($"Left haus {house.Id}");

    void HousesRetrievedListener<InternalCoffer>.OnHousesRetrieved(List<InternalCoffer> houses) => houses.Select(static house => house.UserLimit).Print();

    void HouseUpdateListener<InternalCoffer>.OnHouseUpdate(InternalCoffer house) => Log.Info($"Updated haus data{house.Id}");

    void HouseUserUpdateListener<CofferPlayer, InternalCoffer>.OnHouseUserUpdate(CofferPlayer member, InternalCoffer house) =>
        Log.Info($"Updated haus user {member.name}");

    void RuleListener<InternalCoffer, InternalCoffer.AnnounceWinner>.OnRuleRun(InternalCoffer house, InternalCoffer.AnnounceWinner rule) =>
        Log.Info($"Ran rule {rule.RuleId} on house {house.Id}");

    private IEnumerator Listen()
    {
        // A command-line cheat adds this component before the scene with the game's managers.
        while (_community == null && SocialManager.Instance == null) yield return null;
        Community.AddListener(this);
        // The house finder has its own listener list, so OnHouseFind needs this second
        // registration, and a removal of its own below.
        Community.HouseFinder.AddHouseFindListener(this);
        Own(new Subscription(() => Community.RemoveListener(this)), new Subscription(() => Community.HouseFinder.RemoveHouseFindListener(this)));
        if (Community.IsLive) UpdatePlayer();
    }

    /// <summary>Logs the player's record in the community, and then replaces it with sample data.</summary>
    private void UpdatePlayer()
    {
        // The stored player is also what Create, FindHouse and OnHouseRetrieved use. The old
        // values are logged first because the lines after that overwrite them.
        _player = Community.GetSelf<ExtendedOnlinePlayer>()!;
        Log.Info($"[KinnetTestScript] Player: look {_player.look.PrintVal()}, name {_player.External.name}, rank {_player.External.rank}");
        _player.External.name = "Ada";
        _player.External.rank = 342;
        _player.look = ["5667"];
        Community.UpdateSelf(_player);
    }
}
