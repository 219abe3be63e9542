using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Requests that concern houses. After a successful request, the listeners for it are notified, and then a rule of the house may run. After a failure, the
/// listeners for this kind of <see cref="Fail"/> are notified.
/// </summary>
public sealed partial class Community
{
    private const string NotAMember = "Cannot update a house that the user is not a member of.";

    /// <summary>Adds the user to the members of a house that hasn't been created yet.</summary>
    /// <returns>The data that the house stores about the member.</returns>
    public T PrepareAndAddHouseUserData<T>(ExtendedHouse house, ExtendedUser user) where T : House.UserData, new()
    {
        var member = House.UserData.Build<T>(house, user);
        house.Members = [.. house.Members, member];
        return member;
    }

    public void CreateHouse<T>(T house) where T : ExtendedHouse
    {
        Syncer.CreateHouse(house, Self!)
            .Then(() =>
            {
                NotifyHouseCreated(house);
                RunRule(house, House.Rule.Trigger.CreateHouse);
            })
            .Catch(_ => ReportFail(new Fail.HouseCreate<T>(house)));
    }

    public void JoinHouse<T>(string houseId, House.UserData newMember) where T : ExtendedHouse, new()
    {
        Syncer.JoinHouse<T>(houseId, newMember, Self!)
            .Then(house =>
            {
                NotifyHouseJoined(house);
                RunRule(house, House.Rule.Trigger.UserJoin);
            })
            .Catch(_ => ReportFail(new Fail.HouseJoin<T>(houseId, newMember)));
    }

    public void LeaveHouse<T>(T house) where T : ExtendedHouse
    {
        Syncer.LeaveHouse(house.Id!, Self!)
            .Then(() =>
            {
                NotifyHouseLeft(house);
                RunRule(house, House.Rule.Trigger.UserLeave);
            })
            .Catch(_ => ReportFail(new Fail.HouseLeave<T>(house)));
    }

    /// <summary>Reads a house that the player belongs to.</summary>
    public void RetrieveHouse<T>(string houseId) where T : ExtendedHouse, new()
    {
        Syncer.ReadHouse<T>(houseId)
            .Then(house =>
            {
                NotifyHouseRetrieved(house);
                RunRule(house, House.Rule.Trigger.GetHouse);
            })
            .Catch(_ => ReportFail(new Fail.HouseRetrieve<T>(houseId)));
    }

    /// <summary>Reads all houses of this type that the user belongs to. The listeners are notified of each house separately.</summary>
    public void RetrieveHousesOf<T>(ExtendedUser user) where T : ExtendedHouse, new()
    {
        foreach (var house in FindReferences<T>(user)) RetrieveHouse<T>(house.Id!);
    }

    /// <summary>Reads several houses together. The listeners are notified once, when the last one has arrived. No rules run.</summary>
    public void RetrieveHouses<T>(IEnumerable<string> houseIds) where T : ExtendedHouse, new()
    {
        List<string> ids = [.. houseIds];
        if (ids.Count == 0)
        {
            NotifyHousesRetrieved<T>([]);
            return;
        }
        Handler[] requests = [.. ids.Select(id => Syncer.ReadHouse<T>(id).ToPromise())];
        requests.ToPromiseGroup()
            .Then(houses => NotifyHousesRetrieved(houses.GetResults<T>()))
            .Catch(_ => ReportFail(new Fail.HousesRetrieve<T>(ids)));
    }

    /// <summary>Replaces the stored data of a house that the player belongs to.</summary>
    public void UpdateHouse<T>(T house) where T : ExtendedHouse => UpdateHouse(house, RecordParts.All, House.Rule.Trigger.DataChange);

    /// <summary>Replaces the stored data about a member of a house. The player must belong to the house, too.</summary>
    public void UpdateHouseUser<TUserData, THouse>(TUserData? member, THouse? house) where TUserData : House.UserData where THouse : ExtendedHouse
    {
        if (member == null) Log.Error("UserData cannot be null");
        else if (house == null) Log.Error("House cannot be null");
        else if (member.House?.Id != house.Id) Log.Error($"User is a member of house {member.House?.Id}, but is trying to update house {house.Id}.");
        else if (!IsMember(house.Id)) Log.Error(NotAMember);
        else WriteMember(member, house);
    }

    /// <param name="trigger">The trigger for rules that depend on these parts. Null if there are none.</param>
    internal void UpdateHouse<T>(T house, RecordParts parts, House.Rule.Trigger? trigger) where T : ExtendedHouse
    {
        if (!IsMember(house.Id))
        {
            Log.Error(NotAMember);
            return;
        }
        Syncer.WriteHouse(house, parts)
            .Then(() =>
            {
                NotifyHouseUpdated(house);
                if (trigger != null) RunRule(house, trigger.Value);
            })
            .Catch(_ => ReportFail(new Fail.HouseUpdate<T>(house)));
    }

    /// <summary>Runs the first of the house's rules that is ready. Others wait for the next event.</summary>
    internal void RunRule(ExtendedHouse house, House.Rule.Trigger trigger)
    {
        var rule = house.Rules.Find(rule => rule.ShouldRun(house, trigger));
        if (rule == null) return;
        Syncer.RunRule(house, rule, trigger).Then(hasRun =>
        {
            if (hasRun) NotifyRuleRun(house, rule);
        });
    }

    /// <summary>Whether the local player belongs to the house.</summary>
    internal bool IsMember(string? houseId) => Self?.Houses.Exists(house => house.Id == houseId) == true;

    /// <summary>Returns the user's references to houses of this type.</summary>
    internal static List<House.Reference> FindReferences<T>(ExtendedUser user) where T : ExtendedHouse, new()
    {
        var type = House.TypeOf<T>();
        return user.Houses.FindAll(house => house.type == type);
    }

    private void WriteMember<TUserData, THouse>(TUserData member, THouse house) where TUserData : House.UserData where THouse : ExtendedHouse
    {
        Syncer.WriteMember(member)
            .Then(() =>
            {
                NotifyMemberUpdated(member, house);
                RunRule(house, House.Rule.Trigger.UserDataChange);
            })
            .Catch(_ => ReportFail(new Fail.HouseUserUpdate<TUserData, THouse>(member, house)));
    }
}
