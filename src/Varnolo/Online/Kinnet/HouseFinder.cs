using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>Finds a house with room for the player and joins it, or creates one if there is none.</summary>
public sealed class HouseFinder(Community community)
{
    private readonly Listeners<ListenerBaseInterface.HouseFindListener> _findListeners = new(nameof(HouseFinder));

    public interface HouseFindListener<T> : ListenerBaseInterface.HouseFindListener
    {
        void OnHouseFind(T house);
    }

    public Community Community { get; } = community;

    public void AddHouseFindListener(ListenerBaseInterface.HouseFindListener listener) => _findListeners.AddOnce(listener);

    public void RemoveHouseFindListener(ListenerBaseInterface.HouseFindListener listener) => _findListeners.Remove(listener);

    /// <summary>Finds a house without joining it.</summary>
    public void FindHouse<T>(Options options) where T : House, new()
    {
        Community.Syncer.FindHouse<T>(options)
            .Then(house => _findListeners.Notify<HouseFindListener<T>>(listener => listener.OnHouseFind(house)))
            .Catch(_ => Community.ReportFail(new Fail.HouseFind<T>(options)));
    }

    /// <typeparam name="TJoined">The type of the house as its members see it.</typeparam>
    /// <typeparam name="TFound">The type of the house as others see it, which is enough to choose one.</typeparam>
    /// <param name="attempts">How many times to search again if the house fills up before the player has joined.</param>
    public void FindAndJoinHouse<TJoined, TFound>(Options options, House.UserData newMember, int attempts)
        where TJoined : ExtendedHouse, new()
        where TFound : House, new()
    {
        FindAndJoin<TJoined, TFound>(options, newMember, attempts)
            .Then(Community.NotifyHouseJoined)
            .Catch(_ => Community.ReportFail(new Fail.HouseFindAndJoin<TJoined, TFound>(options, newMember)));
    }

    /// <summary>Joins a house, or creates one. Either way, the listeners for joined houses are notified.</summary>
    /// <param name="house">The house to create if the player can't join another. It must already contain its members.</param>
    /// <inheritdoc cref="FindAndJoinHouse" path="/param[@name='attempts']"/>
    public void FindAndJoinHouseOrCreate<TJoined, TFound>(Options options, House.UserData newMember, int attempts, TJoined house)
        where TJoined : ExtendedHouse, new()
        where TFound : House, new()
    {
        FindAndJoinOrCreate()
            .Then(Community.NotifyHouseJoined)
            .Catch(_ => Community.ReportFail(new Fail.HouseFindAndJoinOrCreate<TJoined, TFound>(options, newMember, house)));

        async Task<TJoined> FindAndJoinOrCreate()
        {
            try
            {
                return await FindAndJoin<TJoined, TFound>(options, newMember, attempts);
            }
            catch (Exception)
            {
                await Community.Syncer.CreateHouse(house, Community.Self!);
                return house;
            }
        }
    }

    private async Task<TJoined> FindAndJoin<TJoined, TFound>(Options options, House.UserData newMember, int attempts)
        where TJoined : ExtendedHouse, new()
        where TFound : House, new()
    {
        while (true)
        {
            var house = await Community.Syncer.FindHouse<TFound>(options);
            try
            {
                return await Community.Syncer.JoinHouse<TJoined>(house.Id!, newMember, Community.Self!);
            }
            catch (PromiseException exception) when (exception.Message == Error.HouseFull && attempts > 0)
            {
                // Others were faster, so look for another house.
                attempts--;
            }
        }
    }

    /// <summary>Determines which house to choose if several have room for the player.</summary>
    public abstract class Options
    {
        /// <param name="openHouses">The houses with room, sorted by their ids. There is at least one.</param>
        /// <returns>Null if none of the houses is suitable.</returns>
        internal abstract House? Choose(IEnumerable<House> openHouses);

        /// <summary>Chooses the first house.</summary>
        public sealed class AnyHouse : Options
        {
            public static AnyHouse Instance { get; } = new();

            internal override House Choose(IEnumerable<House> openHouses) => openHouses.First();
        }

        /// <summary>Chooses the house with the highest value. In a tie, the last one wins.</summary>
        public abstract class HighestValue : Options
        {
            /// <summary>The function that returns the value of a house.</summary>
            public abstract object ConditionObject { get; }
        }

        /// <param name="condition">Returns the value of a house, or null to exclude it.</param>
        public sealed class HighestValue<T>(Func<T, float?> condition) : HighestValue where T : House
        {
            public override object ConditionObject => condition;

            public static HighestValue<T> By(Func<T, float?> condition) => new(condition);

            internal override House? Choose(IEnumerable<House> openHouses) => openHouses
                .Cast<T>()
                .Select(house => (House: house, Value: condition(house)))
                .Where(static rated => rated.Value != null)
                .OrderBy(static rated => rated.Value)
                .LastOrDefault()
                .House;
        }
    }
}
