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

    public void FindHouse<T>(Options options) where T : House, new() => options.FindHouse<T>(this)
        .Then(house => _findListeners.Notify<HouseFindListener<T>>(listener => listener.OnHouseFind(house)))
        .Catch(_ => Community.ReportFail(new Fail.HouseFind<T>(options)));

    /// <typeparam name="TJoined">The type of the house as its members see it.</typeparam>
    /// <typeparam name="TFound">The type of the house as others see it, which is enough to choose one.</typeparam>
    /// <param name="attempts">How many times to search again if the house fills up before the player has joined.</param>
    public void FindAndJoinHouse<TJoined, TFound>(Options options, House.UserData userData, int attempts)
        where TJoined : ExtendedHouse, new()
        where TFound : House, new()
    {
        FindAndJoin<TJoined, TFound>(options, userData, attempts, whenNoneJoined: ReportFailure);

        void ReportFailure() => Community.ReportFail(new Fail.HouseFindAndJoin<TJoined, TFound>(options, userData));
    }

    /// <summary>Joins a house, or creates one. Either way, the listeners for joined houses are notified.</summary>
    /// <param name="house">The house to create if there is none to join. It must already contain its members.</param>
    /// <inheritdoc cref="FindAndJoinHouse" path="/param[@name='attempts']"/>
    public void FindAndJoinHouseOrCreate<TJoined, TFound>(Options options, House.UserData userData, int attempts, TJoined house)
        where TJoined : ExtendedHouse, new()
        where TFound : House, new()
    {
        FindAndJoin<TJoined, TFound>(options, userData, attempts, whenNoneJoined: CreateHouse);

        void CreateHouse() => Community.Syncer.CreateHouseAndUpdateExtendedUser(house, Community.Self!)
            .Then(() => Community.NotifyHouseJoined(house))
            .Catch(_ => Community.ReportFail(new Fail.HouseFindAndJoinOrCreate<TJoined, TFound>(options, userData, house)));
    }

    /// <summary>Finds a house and joins it. If it fills up before the player has joined, searches again.</summary>
    /// <param name="remainingAttempts">How many more searches may follow this one.</param>
    /// <param name="whenNoneJoined">Called if no house is found, the player can't join it, or there are no attempts left.</param>
    private void FindAndJoin<TJoined, TFound>(Options options, House.UserData userData, int remainingAttempts, Action whenNoneJoined)
        where TJoined : ExtendedHouse, new()
        where TFound : House, new()
    {
        options.FindHouse<TFound>(this, remainingAttempts).Then(Join).Catch(_ => whenNoneJoined());

        void Join(TFound house) => Community.Syncer.JoinHouseAndUpdateExtendedUser<TJoined>(house.Id!, userData, Community.Self!)
            .Then(Community.NotifyHouseJoined)
            .Catch(Error.HouseFull, _ => TryAgain())
            .Catch(_ => whenNoneJoined());

        void TryAgain()
        {
            if (remainingAttempts < 1) whenNoneJoined();
            else FindAndJoin<TJoined, TFound>(options, userData, remainingAttempts - 1, whenNoneJoined);
        }
    }

    /// <summary>Determines which house to choose if several have room for the player.</summary>
    public abstract class Options
    {
        /// <param name="attempts">How many more searches may follow this one, for options that choose differently then. Those in this class don't.</param>
        public virtual Promise<T> FindHouse<T>(HouseFinder finder, int attempts = 0) where T : House, new() => finder.Community.Syncer.FindHouse<T>(this);

        public sealed class AnyHouse : Options
        {
            public static AnyHouse Instance { get; } = new();
        }

        /// <summary>Chooses the house with the highest value, as calculated by a function that the caller provides.</summary>
        public abstract class HighestValue : Options
        {
            /// <summary>The function: a <c>Func&lt;T, float?&gt;</c>, where T is the type of the houses. Only the code that searches knows this type.</summary>
            public abstract object ConditionObject { get; }
        }

        /// <param name="condition">Returns the value of a house, or null to exclude it.</param>
        public sealed class HighestValue<T>(Func<T, float?> condition) : HighestValue where T : House
        {
            public override object ConditionObject { get; } = condition;

            public static HighestValue<T> By(Func<T, float?> condition) => new(condition);
        }
    }
}
