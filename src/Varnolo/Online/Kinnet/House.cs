using Varnolo.Online.Realtime;

namespace Varnolo.Online.Kinnet;

/// <summary>A group of players with a limit. What a game adds in a record of its own, everybody can see.</summary>
public abstract partial class House : Serializable
{
    /// <summary>The parts of a stored house, to choose what is written.</summary>
    public const string Users = "users", SourceData = "sourceData", PublicData = "publicData", InternalData = "internalData";

    internal const string HouseRules = "houseRules";

    internal long timeCreated;
    internal int userLimit;
    internal int userCount;
    internal bool isFull;
    internal int updateVersion;

    /// <summary>The cloud makes one up for a house that is founded without.</summary>
    public string? Id { get; set; }

    public int UserLimit => userLimit;

    /// <summary>How many members it had when it was last written.</summary>
    public int UserCount => userCount;

    /// <summary>Houses of one type stand in one list, in which others find them.</summary>
    public abstract string? Type { get; }

    public static T Prepare<T>() where T : House, new()
    {
        var house = new T();
        house.Prepare();
        return house;
    }

    public static T Prepare<T>(string id) where T : House, new()
    {
        var house = new T { Id = id };
        house.Prepare();
        return house;
    }

    public static T Prepare<T>(string id, int userLimit) where T : House, new()
    {
        var house = new T { Id = id, userLimit = userLimit };
        house.Prepare();
        return house;
    }

    public virtual void Prepare() => OnPrepare();

    protected virtual void OnPrepare() { }

    /// <summary>A user's pointer to a house.</summary>
    public sealed class Reference : Serializable
    {
        public string? type;

        public Reference() { }

        public Reference(string? type, string? id)
        {
            this.type = type;
            Id = id;
        }

        public string? Id { get; set; }
    }

    /// <summary>A member of one house.</summary>
    public class UserData : Serializable
    {
        public long timeCreated;

        /// <summary>The how manieth he was, from 0.</summary>
        public int joinOrder;

        public string? Id { get; set; }

        /// <summary>Known in memory only.</summary>
        public House? House { get; internal set; }

        public static T Build<T>(ExtendedHouse house, ExtendedUser user) where T : UserData, new() => new() { House = house, Id = user.Id };

        public T? GetHouse<T>() where T : House => House as T;
    }
}

/// <summary>A house of no type, for what needs nothing but its figures.</summary>
internal class SimpleHouse : House
{
    public override string? Type => null;
}
