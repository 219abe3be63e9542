using Varnolo.Online.Realtime;

namespace Varnolo.Online.Kinnet;

public partial class House
{
    /// <summary>An action that runs automatically when someone joins, leaves or changes a house.</summary>
    public abstract class Rule : Serializable
    {
        /// <summary>The stored form of <see cref="Complete"/>. The syncer sets it after it has run the rule.</summary>
        internal bool complete;

        [Flags]
        public enum Trigger
        {
            GetHouse = 2,
            CreateHouse = 4,
            UserJoin = 8,
            UserLeave = 16,

            /// <summary>The data about a member has changed.</summary>
            UserDataChange = 32,

            /// <summary>The data that only members can read has changed.</summary>
            HouseDataChange = 64,

            /// <summary>The public data has changed.</summary>
            ExternalDataChange = 128,

            HouseChange = GetHouse | CreateHouse,
            UserChange = UserJoin | UserLeave,
            DataChange = UserDataChange | HouseDataChange | ExternalDataChange,
            All = HouseChange | UserChange | DataChange,
        }

        /// <summary>Whether the rule has ever run in this house. Only known to the rules in the house's own list, because only those are stored.</summary>
        public bool Complete => complete;

        /// <summary>Identifies the rule among the stored rules of a house.</summary>
        public abstract string RuleId { get; }

        public abstract Trigger ShouldTriggerOn { get; }

        /// <summary>
        /// Whether to run the rule now. A rule that must only run once has to look itself up in the house's list of rules and check
        /// <see cref="Complete"/> there.
        /// </summary>
        public bool ShouldRun(ExtendedHouse house, Trigger trigger) => ShouldTriggerOn.HasFlag(trigger) && OnShouldRun(house, trigger);

        public void Run(ExtendedHouse house, Trigger trigger) => OnRun(house, trigger);

        protected abstract bool OnShouldRun(ExtendedHouse house, Trigger trigger);

        protected abstract void OnRun(ExtendedHouse house, Trigger trigger);
    }

    /// <summary>A rule that only applies to one type of house. Games derive their rules from this class.</summary>
    public abstract class Rule<T> : Rule where T : ExtendedHouse
    {
        protected sealed override bool OnShouldRun(ExtendedHouse house, Trigger trigger) => house is T typedHouse && OnShouldRun(typedHouse, trigger);

        protected sealed override void OnRun(ExtendedHouse house, Trigger trigger)
        {
            if (house is T typedHouse) OnRun(typedHouse, trigger);
        }

        protected abstract bool OnShouldRun(T house, Trigger trigger);

        protected abstract void OnRun(T house, Trigger trigger);
    }
}
