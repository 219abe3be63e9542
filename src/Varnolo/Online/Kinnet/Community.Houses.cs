using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Requests that concern houses. After a successful request, the listeners for it are notified, and then a rule of the house may run. After a failure, the
/// listeners for this kind of <see cref="Fail"/> are notified.
/// </summary>
public sealed partial class Community
{
    /// <summary>Adds the user to the members of a house that hasn't been created yet.</summary>
    /// <returns>The data that the house stores about the member.</returns>
    public T PrepareAndAddHouseUserData<T>(ExtendedHouse house, ExtendedUser user) where T : House.UserData, new()
    {
        var member = House.UserData.Build<T>(house, user);
        house.UsersObject = [.. house.UsersObject, member];
        return member;
    }

    public void CreateHouse<T>(T house) where T : ExtendedHouse => Syncer.CreateHouseAndUpdateExtendedUser(house, Self!)
        .Then(() =>
        {
            HouseCreateListeners.Notify<HouseCreateListener<T>>(listener => listener.OnHouseCreate(house));
            RunRules(house, House.Rule.Trigger.CreateHouse);
        })
        .Catch(_ => ReportFail(new Fail.HouseCreate<T>(house)));

    public void JoinHouse<T>(string houseId, House.UserData userData) where T : ExtendedHouse, new() =>
        Syncer.JoinHouseAndUpdateExtendedUser<T>(houseId, userData, Self!)
            .Then(house =>
            {
                NotifyHouseJoined(house);
                RunRules(house, House.Rule.Trigger.UserJoin);
            })
            .Catch(_ => ReportFail(new Fail.HouseJoin<T>(houseId, userData)));

    public void LeaveHouse<T>(T house) where T : ExtendedHouse => Syncer.LeaveHouseAndUpdateExtendedUser(house.Id!, Self!)
        .Then(() =>
        {
            HouseLeaveListeners.Notify<HouseLeaveListener<T>>(listener => listener.OnHouseLeave(house));
            RunRules(house, House.Rule.Trigger.UserLeave);
        })
        .Catch(_ => ReportFail(new Fail.HouseLeave<T>(house)));

    /// <summary>Reads a house that the player belongs to.</summary>
    public void RetreiveExtendedHouse<T>(string houseId) where T : ExtendedHouse, new() => Syncer.GetInternalHouse<T>(houseId)
        .Then(house =>
        {
            NotifyHouseRetrieved(house);
            RunRules(house, House.Rule.Trigger.GetHouse);
        })
        .Catch(_ => ReportFail(new Fail.HouseRetrieve<T>(houseId)));

    /// <summary>Reads several houses together. The listeners are notified once, when the last one has arrived. No rules run.</summary>
    public void RetreiveExtendedHouses<T>(IEnumerable<string> houseIds) where T : ExtendedHouse, new()
    {
        List<string> ids = [.. houseIds];
        if (ids.Count == 0)
        {
            NotifyHousesRetrieved<T>([]);
            return;
        }
        Handler[] requests = [.. ids.Select(Syncer.GetInternalHouse<T>)];
        requests.ToPromiseGroup()
            .Then(houses => NotifyHousesRetrieved(houses.GetResults<T>()))
            .Catch(_ => ReportFail(new Fail.HousesRetrieve<T>(ids)));
    }

    /// <summary>Reads the houses of this type that a user belongs to, each with a request of its own.</summary>
    /// <param name="user">If null, the local player.</param>
    public void RetreiveExtendedHouses<T>(ExtendedUser? user = null) where T : ExtendedHouse, new()
    {
        foreach (var house in FindReferences<T>(user)) RetreiveExtendedHouse<T>(house.Id!);
    }

    /// <summary>Replaces the stored data of a house that the player belongs to.</summary>
    /// <param name="parts">The parts to write, from the constants in <see cref="House"/>. If empty, all of them.</param>
    public void UpdateHouse<T>(T house, params IReadOnlyCollection<string> parts) where T : ExtendedHouse
    {
        if (!IsMember(house.Id))
        {
            Log.Error(NotAMember);
            return;
        }
        Syncer.UpdateHouse(house, parts)
            .Then(() =>
            {
                NotifyHouseUpdated(house);
                if (FindTrigger(parts) is { } trigger) RunRules(house, trigger);
            })
            .Catch(_ => ReportFail(new Fail.HouseUpdate<T>(house)));
    }

    /// <summary>Replaces the stored data about a member of a house. The player must belong to the house, too.</summary>
    public void UpdateHouseUser<TUserData, THouse>(TUserData? userData, THouse? house) where TUserData : House.UserData where THouse : ExtendedHouse
    {
        if (userData == null) Log.Error("UserData cannot be null");
        else if (house == null) Log.Error("House cannot be null");
        else if (userData.House?.Id != house.Id) Log.Error($"User is a member of house {userData.House?.Id}, but is trying to update house {house.Id}.");
        else if (!IsMember(house.Id)) Log.Error(NotAMember);
        else WriteMember(userData, house);
    }

    /// <summary>Runs the first rule that is ready. Other rules wait for the next event.</summary>
    internal void RunRules<T>(T house, House.Rule.Trigger trigger) where T : ExtendedHouse
    {
        var rule = house.Rules.Find(rule => rule.ShouldRun(house, trigger));
        if (rule == null) return;
        Syncer.OperateRule(house, rule, trigger).Then(hasRun =>
        {
            if (hasRun) NotifyRuleRun(house, rule);
        });
    }

    /// <summary>Whether the local player belongs to the house.</summary>
    internal bool IsMember(string? houseId) => Self?.Houses.Exists(house => house.Id == houseId) == true;

    /// <summary>Returns a user's references to houses of this type.</summary>
    /// <param name="user">If null, the local player.</param>
    internal List<House.Reference> FindReferences<T>(ExtendedUser? user) where T : ExtendedHouse, new()
    {
        var type = new T().Type;
        return (user ?? Self!).Houses.FindAll(house => house.type == type);
    }

    private void WriteMember<TUserData, THouse>(TUserData userData, THouse house) where TUserData : House.UserData where THouse : ExtendedHouse =>
        Syncer.UpdateHouseUserData(userData)
            .Then(() =>
            {
                HouseUserUpdateListeners.Notify<HouseUserUpdateListener<TUserData, THouse>>(listener => listener.OnHouseUserUpdate(userData, house));
                RunRules(house, House.Rule.Trigger.UserDataChange);
            })
            .Catch(_ => ReportFail(new Fail.HouseUserUpdate<TUserData, THouse>(userData, house)));

    private void NotifyHousesRetrieved<T>(List<T> houses) =>
        HousesRetrievedListeners.Notify<HousesRetrievedListener<T>>(listener => listener.OnHousesRetrieved(houses));

    /// <summary>
    /// Returns the trigger for a change of these parts. In the names of triggers, "house data" is the internal data, and "external data" the public data. If
    /// both have changed, only the internal data counts.
    /// </summary>
    /// <param name="parts">If empty, everything has changed.</param>
    /// <returns>Null if no rules depend on the parts.</returns>
    private static House.Rule.Trigger? FindTrigger(IReadOnlyCollection<string> parts)
    {
        if (parts.Count == 0) return House.Rule.Trigger.DataChange;
        if (parts.Contains(House.InternalData)) return House.Rule.Trigger.HouseDataChange;
        if (parts.Contains(House.PublicData)) return House.Rule.Trigger.ExternalDataChange;
        return null;
    }
}
