using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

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

    /// <param name="user">If null, the local player.</param>
    public bool HasExtendedHouses<T>(ExtendedUser? user = null) where T : ExtendedHouse, new() => FindHouses<T>(user).Any();

    /// <summary>Whether the player belongs to the house, so that they can read its internal data.</summary>
    public bool IsInternalHouse(string? houseId) => IsMember(houseId);

    public void CreateHouse<T>(T house) where T : ExtendedHouse => Syncer.CreateHouseAndUpdateExtendedUser(house, Self!)
        .Then(() =>
        {
            _houseCreate.Notify<HouseCreateListener<T>>(listener => listener.OnHouseCreate(house));
            RunRules(house, House.Rule.Trigger.CreateHouse);
        })
        .Catch(_ => TriggerFail(new Fail.HouseCreate<T>(house)));

    public void JoinHouse<T>(string houseId, House.UserData userData) where T : ExtendedHouse, new() =>
        Syncer.JoinHouseAndUpdateExtendedUser<T>(houseId, userData, Self!)
            .Then(house =>
            {
                TriggerHouseJoined(house);
                RunRules(house, House.Rule.Trigger.UserJoin);
            })
            .Catch(_ => TriggerFail(new Fail.HouseJoin<T>(houseId, userData)));

    public void LeaveHouse<T>(T house) where T : ExtendedHouse => Syncer.LeaveHouseAndUpdateExtendedUser(house.Id!, Self!)
        .Then(() =>
        {
            _houseLeave.Notify<HouseLeaveListener<T>>(listener => listener.OnHouseLeave(house));
            RunRules(house, House.Rule.Trigger.UserLeave);
        })
        .Catch(_ => TriggerFail(new Fail.HouseLeave<T>(house)));

    /// <summary>Reads the public data of a house.</summary>
    public void RetreiveHouse<T>(string houseId) where T : House, new() => Syncer.GetHouse<T>(houseId)
        .Then(TriggerHouseRetrieved)
        .Catch(_ => TriggerFail(new Fail.HouseRetrieve<T>(houseId)));

    /// <summary>Reads all data of a house that the player belongs to.</summary>
    public void RetreiveExtendedHouse<T>(string houseId) where T : ExtendedHouse, new() => Syncer.GetInternalHouse<T>(houseId)
        .Then(OnRetrieved)
        .Catch(_ => TriggerFail(new Fail.HouseRetrieve<T>(houseId)));

    /// <summary>Updates the object with the current data of its house.</summary>
    public void RetreiveExtendedHouse<T>(T house) where T : ExtendedHouse => Syncer.RetreiveInternalHouseUnto(house)
        .Then(() => OnRetrieved(house))
        .Catch(_ => TriggerFail(new Fail.HouseRetrieve<T>(house.Id)));

    /// <summary>Reads all data of these houses. The listeners are notified once, when the last one has arrived.</summary>
    public void RetreiveExtendedHouses<T>(IEnumerable<string> houseIds) where T : ExtendedHouse, new()
    {
        List<string> ids = [.. houseIds];
        if (ids.Count == 0)
        {
            TriggerHousesRetrieved<T>([]);
            return;
        }
        Handler[] requests = [.. ids.Select(Syncer.GetInternalHouse<T>)];
        requests.ToPromiseGroup()
            .Then(houses => TriggerHousesRetrieved(houses.GetResults<T>()))
            .Catch(_ => TriggerFail(new Fail.HousesRetrieve<T>(ids)));
    }

    /// <summary>Reads the user's houses of this type, one by one.</summary>
    /// <inheritdoc cref="HasExtendedHouses" path="/param[@name='user']"/>
    public void RetreiveExtendedHouses<T>(ExtendedUser? user = null) where T : ExtendedHouse, new()
    {
        foreach (var house in FindHouses<T>(user).ToList()) RetreiveExtendedHouse<T>(house.Id!);
    }

    /// <summary>Reads all of the player's houses, whatever their type.</summary>
    public void RetreiveUserExtendedHouses<T>() where T : ExtendedHouse, new() => RetreiveExtendedHouses<T>(Self!.Houses.Select(static house => house.Id!));

    /// <summary>Replaces the stored data of a house that the player belongs to.</summary>
    /// <param name="fields">The parts to write, from the constants in <see cref="House"/>. If empty, all of them.</param>
    public void UpdateHouse<T>(T house, params IReadOnlyCollection<string> fields) where T : ExtendedHouse
    {
        if (!IsMember(house.Id))
        {
            Log.Error(NotAMember);
            return;
        }
        Syncer.UpdateHouse(house, fields)
            .Then(() =>
            {
                TriggerHouseUpdate(house);
                if (FindTrigger(fields) is { } trigger) RunRules(house, trigger);
            })
            .Catch(_ => TriggerFail(new Fail.HouseUpdate<T>(house)));
    }

    /// <summary>Changes the current data of a house. Unlike the other overload, this doesn't require the player to be a member.</summary>
    /// <param name="tryChange">Changes the house. If it returns false, nothing is saved.</param>
    /// <param name="context">The value of <see cref="Context"/> while the listeners for this update are called.</param>
    public void UpdateHouse<T>(T house, Predicate<T> tryChange, string? context = null) where T : ExtendedHouse, new() => Syncer.UpdateHouse(house, tryChange)
        .Then(() =>
        {
            var previous = SwitchContext(context);
            TriggerHouseUpdate(house);
            SwitchContext(previous);
            RunRules(house, House.Rule.Trigger.DataChange);
        })
        .Catch(_ => TriggerFail(new Fail.HouseUpdate<T>(house, tryChange)));

    public void UpdateHouseUser<TUserData, THouse>(TUserData? userData, THouse? house) where TUserData : House.UserData where THouse : ExtendedHouse
    {
        if (userData == null) Log.Error("UserData cannot be null");
        else if (house == null) Log.Error("House cannot be null");
        else if (userData.House?.Id != house.Id) Log.Error($"User is a member of house {userData.House?.Id}, but is trying to update house {house.Id}.");
        else if (!IsMember(house.Id)) Log.Error(NotAMember);
        else
        {
            Syncer.UpdateHouseUserData(userData)
                .Then(() =>
                {
                    TriggerHouseUserUpdate(userData, house);
                    RunRules(house, House.Rule.Trigger.UserDataChange);
                })
                .Catch(_ => TriggerFail(new Fail.HouseUserUpdate<TUserData, THouse>(userData, house)));
        }
    }

    private bool IsMember(string? houseId) => Self?.Houses.Exists(house => house.Id == houseId) == true;

    /// <summary>Returns the trigger for a change of these parts. A change of the internal data takes precedence. Null if no rules depend on the parts.</summary>
    private static House.Rule.Trigger? FindTrigger(IReadOnlyCollection<string> parts)
    {
        var isEverything = parts.Count == 0;
        if (isEverything) return House.Rule.Trigger.DataChange;
        if (parts.Contains(House.InternalData)) return House.Rule.Trigger.HouseDataChange;
        return parts.Contains(House.PublicData) ? House.Rule.Trigger.ExternalDataChange : null;
    }

    private IEnumerable<House.Reference> FindHouses<T>(ExtendedUser? user) where T : ExtendedHouse, new()
    {
        var type = new T().Type;
        return (user ?? Self!).Houses.Where(house => house.type == type);
    }

    private void OnRetrieved<T>(T house) where T : ExtendedHouse
    {
        TriggerHouseRetrieved(house);
        RunRules(house, House.Rule.Trigger.GetHouse);
    }

    private void TriggerHousesRetrieved<T>(List<T> houses) =>
        _housesRetrieved.Notify<HousesRetrievedListener<T>>(listener => listener.OnHousesRetrieved(houses));

    /// <summary>Runs the first rule that is ready. Other rules wait for the next event.</summary>
    private void RunRules<T>(T house, House.Rule.Trigger trigger) where T : ExtendedHouse
    {
        if (house.Rules.Find(rule => rule.ShouldRun(house, trigger)) is not { } rule) return;
        Syncer.OperateRule(house, rule, trigger).Then(hasRun =>
        {
            if (hasRun) TriggerRuleRun(house, rule);
        });
    }
}
