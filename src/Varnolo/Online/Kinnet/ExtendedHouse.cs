using Varnolo.Core.Services;
using Varnolo.Online.Realtime;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// A house including the data that only its members can read: internal data, members and rules. This base class is for code that works with all types of
/// houses. Games derive their own from <see cref="ExtendedHouse{THouse, TUserData}"/>, which has the same data with exact types.
/// </summary>
public abstract class ExtendedHouse : House, Extended, BeforeSerializable
{
    public List<Rule> Rules { get; } = [];

    public bool IsRulesSetUp { get; private set; }

    /// <summary>Whether the update in progress will delete the house.</summary>
    public bool IsDeleted { get; internal set; }

    /// <summary>The public data. It is a house of its own, as players who aren't members see it.</summary>
    internal abstract House? PublicHouse { get; set; }

    /// <summary>The members. This base class has none; <see cref="ExtendedHouse{THouse, TUserData}"/> does.</summary>
    internal virtual IEnumerable<UserData> Members
    {
        get => [];
        set { }
    }

    /// <summary>The type of the members' records.</summary>
    internal virtual Type MemberType => typeof(UserData);

    public void SetupRules()
    {
        if (!IsRulesSetUp) OnSetupRules();
        IsRulesSetUp = true;
    }

    public T? GetRule<T>() where T : Rule => Rules.OfType<T>().FirstOrDefault();

    void BeforeSerializable.OnBeforeSerialize() => isFull = Members.Count() >= userLimit;

    /// <summary>Override this to add the house's rules.</summary>
    protected virtual void OnSetupRules() { }

    /// <summary>Replaces the public data by an empty record.</summary>
    internal abstract void ClearPublicData();
}

/// <summary>A house with a certain type of public data.</summary>
public class ExtendedHouse<THouse> : ExtendedHouse where THouse : House, new()
{
    public interface UpdateListener
    {
        void OnUpdate();
    }

    /// <summary>The public data, which players can see before they join.</summary>
    public THouse? External { get; set; } = new();

    /// <summary>The same as <see cref="External"/>, for code that works with all types of houses. Setting it to data of another type sets it to null.</summary>
    internal sealed override House? PublicHouse
    {
        get => External;
        set => External = value as THouse;
    }

    public override string? Type => External?.Type;

    /// <summary>For games to notify when they change the house. The community never does.</summary>
    internal ListenerList<UpdateListener> UpdateListeners { get; } = new(nameof(House));

    public override void Prepare()
    {
        ClearPublicData();
        OnPrepare();
        SetupRules();
    }

    internal sealed override void ClearPublicData() => External = new();
}

/// <summary>A house with certain types of public data and members.</summary>
/// <typeparam name="TUserData">The type of the data that the house stores about each member.</typeparam>
public class ExtendedHouse<THouse, TUserData> : ExtendedHouse<THouse> where THouse : House, new() where TUserData : House.UserData
{
    public interface UserDataListener
    {
        void OnUserDataUpdate(TUserData userData);
    }

    /// <summary>The members.</summary>
    public List<TUserData> Users { get; set; } = [];

    /// <summary>The same as <see cref="Users"/>, for code that works with all types of houses.</summary>
    internal sealed override IEnumerable<UserData> Members
    {
        get => Users;
        set => Users = [.. value.Cast<TUserData>()];
    }

    /// <summary>For games to notify when they change a member's data. The community never does.</summary>
    internal ListenerList<UserDataListener> UserDataListeners { get; } = new(nameof(House));

    internal sealed override Type MemberType => typeof(TUserData);

    public bool IsInHouse(UserData member) => GetPlayer(member.Id) != null;

    public TUserData? GetPlayer(User user) => GetPlayer(user.Id);

    public TUserData? GetPlayer(string? userId) => Users.Find(member => member.Id == userId);
}
