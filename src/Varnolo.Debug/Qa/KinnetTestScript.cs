using System.Reflection;
using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Match.Online;
using Varnolo.Online.Kinnet;

namespace Varnolo.Debug.Qa;

/// <summary>Tries out the community by hand, with a kind of house of its own. Each answer stands in the log.</summary>
public sealed class KinnetTestScript :
    Stagelet, Community.InitializedListener, Community.SelfListener<ExtendedOnlinePlayer>, Community.HouseCreateListener<InternalCoffer>, Community.HouseJoinedListener<InternalCoffer>,
    Community.HouseLeaveListener<InternalCoffer>, Community.HouseRetrievedListener<InternalCoffer>, Community.HouseUpdateListener<InternalCoffer>, Community.HousesRetrievedListener<InternalCoffer>,
    Community.HouseUserUpdateListener<CofferPlayer, InternalCoffer>, Community.RuleListener<InternalCoffer, InternalCoffer.AnnounceWinner>, HouseFinder.HouseFindListener<Coffer>
{
    private const string OwnHouse = "testHaus", OtherHouse = "b234nb25mn2", OtherHouses = "b2";
    private const int UserLimit = 3, JoinAttempts = 3;

    private ExtendedOnlinePlayer _player = null!;
    private InternalCoffer _testHaus = null!;
    private CofferPlayer _testHausPlayer = null!;

    /// <summary>The game's own, unless a test brings another one.</summary>
    public Community Community { get => field ??= SocialManager.Instance!.Community; init; }

    public InternalCoffer? B2House { get; private set; }
    public CofferPlayer? B2Player { get; private set; }

    public void Create()
    {
        _testHaus = House.Prepare<InternalCoffer>(OwnHouse, UserLimit);
        (_testHaus.theme, _testHaus.External!.name) = ("Nuts", "Haus of Test");
        _testHausPlayer = Community.PrepareAndAddHouseUserData<CofferPlayer>(_testHaus, _player);
        (_testHausPlayer.name, _testHausPlayer.levelsBeaten, _testHausPlayer.rank) = ("Tester", 2, 322);
        Community.CreateHouse(_testHaus);
    }

    public void Join() => Community.JoinHouse<InternalCoffer>(OtherHouse, _testHausPlayer);

    public void Leave() => Community.LeaveHouse(House.Prepare<InternalCoffer>(OtherHouse, UserLimit));

    public void UpdateHouse()
    {
        _testHaus.theme = "Descargot";
        Community.UpdateHouse(_testHaus);
    }

    public void UpdateHouseUser()
    {
        (_testHausPlayer.name, _testHausPlayer.levelsBeaten) = ("Better tester", _testHausPlayer.levelsBeaten + 1);
        Community.UpdateHouseUser(_testHausPlayer, _testHaus);
    }

    public void FindHouse()
    {
        var member = House.UserData.Build<CofferPlayer>(_testHaus, _player);
        member.name = "Guest";
        Community.HouseFinder!.FindAndJoinHouse<InternalCoffer, Coffer>(HouseFinder.Options.AnyHouse.Instance, member, JoinAttempts);
    }

    public void RetrieveHouses() => Community.RetreiveExtendedHouses<InternalCoffer>(["house1", "house2"]);

    /// <summary>Gives an error the trace of this very call.</summary>
    public void TestGet()
    {
        var error = new InvalidOperationException("Test");
        foreach (var field in typeof(Exception).GetFields(BindingFlags.Instance | BindingFlags.NonPublic)) Log.Info($"{field.FieldType} {field.Name}");
        System.Runtime.ExceptionServices.ExceptionDispatchInfo.SetRemoteStackTrace(error, Environment.StackTrace);
        Log.Info(error.StackTrace ?? "");
        Log.Error($"{error}");
    }

    void Community.InitializedListener.OnInitialized()
    {
        _player = Community.GetSelf<ExtendedOnlinePlayer>()!;
        Log.Info($"{_player.look.PrintVal()} {_player.External!.name} {_player.External.rank}");
        (_player.External.name, _player.look, _player.External.rank) = ("Tester", ["5667"], 342);
        Community.UpdateSelf(_player);
    }

    void Community.SelfListener<ExtendedOnlinePlayer>.OnSelfUpdated(ExtendedOnlinePlayer user)
    {
        Log.Info(user.External!.name ?? "");
        Community.RetreiveExtendedHouses<InternalCoffer>(user);
    }

    void Community.HouseCreateListener<InternalCoffer>.OnHouseCreate(InternalCoffer house) => Log.Info($"Built haus {house.Id}");

    void Community.HouseLeaveListener<InternalCoffer>.OnHouseLeave(InternalCoffer house) => Log.Info($"Left haus {house.Id}");

    void Community.HouseUpdateListener<InternalCoffer>.OnHouseUpdate(InternalCoffer house) => Log.Info($"Updated haus data{house.Id}");

    void Community.HouseUserUpdateListener<CofferPlayer, InternalCoffer>.OnHouseUserUpdate(CofferPlayer userData, InternalCoffer house) => Log.Info($"Updated haus user {userData.name}");

    void Community.HousesRetrievedListener<InternalCoffer>.OnHousesRetrieved(List<InternalCoffer> houses) => Log.Info(houses.Select(static house => house.UserLimit).PrintVal());

    void Community.RuleListener<InternalCoffer, InternalCoffer.AnnounceWinner>.OnRuleRun(InternalCoffer house, InternalCoffer.AnnounceWinner rule) => Log.Info($"Ran rule {rule.RuleId} on house {house.Id}");

    void HouseFinder.HouseFindListener<Coffer>.OnHouseFind(Coffer house) => Log.Info($"Found haus {house.name}");

    void Community.HouseJoinedListener<InternalCoffer>.OnHouseJoined(InternalCoffer house)
    {
        Log.Info($"Joined haus {house.Id}");
        B2House = house;
    }

    void Community.HouseRetrievedListener<InternalCoffer>.OnHouseRetrieved(InternalCoffer house)
    {
        var member = house.GetPlayer(_player.Id);
        if (house.Id?.StartsWith(OtherHouses, StringComparison.Ordinal) == true) (B2House, B2Player) = (house, member);
        else (_testHaus, _testHausPlayer) = (house, member ?? _testHausPlayer);
        Log.Info($"Received haus {house.Id} {house.Users.Count}");
    }

    protected override void Start()
    {
        Community.AddListener(this);
        Community.HouseFinder?.AddHouseFindListener(this);
    }

    protected override void OnDestroy()
    {
        Community.RemoveListener(this);
        Community.HouseFinder?.RemoveHouseFindListener(this);
    }
}

/// <summary>What everybody sees of a house for trying out.</summary>
public sealed class Coffer : House
{
    public string name = "";

    public override string Type => "coffer";
}

public sealed class CofferPlayer : House.UserData
{
    public string name = "";
    public int rank;
    public int levelsBeaten;
}

/// <summary>Its members race to a level.</summary>
public sealed class InternalCoffer : ExtendedHouse<Coffer, CofferPlayer>
{
    public string theme = "";
    public int targetLevel;

    /// <summary>The member's id; empty until there is one.</summary>
    public string winner = "";

    protected override void OnSetupRules() => Rules.Add(new AnnounceWinner());

    public sealed class AnnounceWinner : Rule<InternalCoffer>
    {
        public override string RuleId => "announceWinner";

        public override Trigger ShouldTriggerOn => Trigger.UserDataChange;

        protected override bool OnShouldRun(InternalCoffer house, Trigger trigger) => string.IsNullOrEmpty(house.winner) && house.Users.Exists(member => member.levelsBeaten >= house.targetLevel);

        protected override void OnRun(InternalCoffer house, Trigger trigger) => house.winner = house.Users.Find(member => member.levelsBeaten >= house.targetLevel)!.Id!;
    }
}
